#pragma once

#include "client/battle/camera/CameraShakeTimer.h"
#include "client/battle/camera/VantorCmtCameraTimers.h"

// Shakes the camera while it lasts.
class VantorCmtCameraShake final : public VantorCmtCameraTimers {
protected:
    void Begin(CameraModule& hub, TimerMgr& timers) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraShake> s_Class;

    eShakeType ShakeType = eShakeType::UpAndDown;
    float Amplitude = 1;     // units, or for a zoom the part of the field of view; below 0, it begins downwards
    float Frequency = 1;     // waves in a second
    float Acceleration = 0;  // what comes to the amplitude in a second; with the other sign, the shake fades
};
