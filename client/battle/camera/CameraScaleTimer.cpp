/*
 * Moves the field of view in a straight line from StartFov to TargetFov, one step per
 * OnTimerUpdate, and then stops itself. The timer has no duration of its own, so ScaleTime alone
 * decides when it ends.
 */
#include "client/battle/camera/CameraScaleTimer.h"

#include "client/camera/CameraModule.h"

namespace {

constexpr float UntilItStops = -1;

}  // namespace

CameraScaleTimer::CameraScaleTimer(float delay, float fov, float duration)
    : Timer(delay, UntilItStops), CamModule(CameraModule::Instance()), StartFov(CamModule->Fov()), TargetFov(fov), ScaleDuration(duration) {
    CamModule->SaveFov();
}

CameraScaleTimer::CameraScaleTimer(float delay, float duration)
    : Timer(delay, UntilItStops),
      CamModule(CameraModule::Instance()),
      StartFov(CamModule->Fov()),
      TargetFov(CamModule->LoadFov()),
      ScaleDuration(duration) {}

void CameraScaleTimer::OnTimerUpdate(float stepTime) {
    // Tested before the division below, so a duration of 0 goes straight to the target.
    if (ScaleTime >= ScaleDuration) {
        CamModule->SetFov(TargetFov);
        Stop();
    } else {
        // From 60 to 40 in 2 seconds, after 0.5 seconds: 60 - 20 * 0.5 / 2 = 55.
        CamModule->SetFov(StartFov + (TargetFov - StartFov) * ScaleTime / ScaleDuration);
    }
    ScaleTime += stepTime;
}
