#pragma once

#include "client/anim/Timer.h"

#include <memory>

class CameraModule;

// Changes the main camera's field of view evenly, and then stops. It starts from the field of view at the time when the timer was made,
// also after a delay.
class CameraScaleTimer final : public Timer {
public:
    // Changes to this field of view, in degrees, and saves the present one in the CameraModule.
    CameraScaleTimer(float delay, float fov, float duration);
    // Changes to the field of view that was saved last.
    CameraScaleTimer(float delay, float duration);

protected:
    void OnTimerUpdate(float stepTime) override;

private:
    std::shared_ptr<CameraModule> CamModule;
    float StartFov, TargetFov;
    float ScaleTime = 0, ScaleDuration;
};
