#pragma once

#include "client/battle/camera/VantorCmtCameraTimers.h"

// Zooms, and in the end jumps back. Without the two durations, it zooms for half of its time. The next one ends it. None is
// seen while a VantorCmtCameraAnim has the camera.
class VantorCmtCameraScale final : public VantorCmtCameraTimers {
protected:
    void Begin(CameraModule& hub, TimerMgr& timers) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraScale> s_Class;
    static inline Ref<VantorCmtCameraScale> s_Latest;

    float Fov = 1;                  // vertical, in degrees
    float FirstMotionDuration = 0;  // seconds in which it gets there
    float LastMotionDuration = 0;   // seconds before the end when it is back
};
