#pragma once

#include "client/anim/Timer.h"

#include <memory>

class CameraModule;

// Changes the main camera's field of view evenly, and ends. It begins with the one that there was when the timer was made, also after
// a delay.
class CameraScaleTimer final : public Timer {
public:
    // To a new one, in degrees. What the camera shows now is saved.
    CameraScaleTimer(float delay, float fov, float duration);
    // To the one that was saved last.
    CameraScaleTimer(float delay, float duration);

protected:
    void OnTimerUpdate(float stepTime) override;

private:
    std::shared_ptr<CameraModule> CamModule;
    float StartFov, TargetFov;
    float ScaleTime = 0, ScaleDuration;
};
