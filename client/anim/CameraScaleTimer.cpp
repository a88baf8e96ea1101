/*
 * Moves the camera's field of view evenly from its value at construction to a target, then stops
 * itself. The constructor with a fov saves the present value first, and the one without takes the
 * saved value as its target, so the two serve as a way there and back.
 */
#include "client/anim/CameraScaleTimer.h"

#include "client/camera/CameraModule.h"
#include "client/framework/GameManager.h"

namespace {

constexpr float UntilItStops = -1;

std::shared_ptr<CameraModule> Hub() { return Ref(GameManager::Instance())->GetGameModule<CameraModule>("CameraModule"); }

}  // namespace

CameraScaleTimer::CameraScaleTimer(float delay, float fov, float duration)
    : Timer(delay, UntilItStops), CamModule(Hub()), StartFov(CamModule->Fov()), TargetFov(fov), ScaleDuration(duration) {
    CamModule->SaveFov();
}

CameraScaleTimer::CameraScaleTimer(float delay, float duration)
    : Timer(delay, UntilItStops), CamModule(Hub()), StartFov(CamModule->Fov()), TargetFov(CamModule->LoadFov()), ScaleDuration(duration) {}

void CameraScaleTimer::OnTimerUpdate(float stepTime) {
    if (ScaleTime >= ScaleDuration) {
        // Sets the exact target, since the steps rarely add up to the duration precisely.
        CamModule->SetFov(TargetFov);
        Stop();
    } else {
        // From 60 to 40 over 2 seconds, a ScaleTime of 0.5 gives 60 - 20 * 0.5 / 2 = 55.
        CamModule->SetFov(StartFov + (TargetFov - StartFov) * ScaleTime / ScaleDuration);
    }
    ScaleTime += stepTime;
}
