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
    float Amplitude = 1;     // units, or for a zoom a part of the field of view. Begins up, right or zooming out; below 0, the other way
    float Frequency = 1;     // waves in a second
    float Acceleration = 0;  // added to the amplitude in a second; with the opposite sign, the shake fades
};
