#pragma once

#include "client/battle/camera/VantorCmtCameraTimers.h"

// Zooms, and jumps back LastMotionDuration before the end. If both durations are 0, it zooms for half of its time and then
// jumps back. The next VantorCmtCameraScale ends this one. While a VantorCmtCameraAnim has the camera, no zoom is seen.
class VantorCmtCameraScale final : public VantorCmtCameraTimers {
protected:
    void Begin(CameraModule& hub, TimerMgr& timers) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraScale> s_Class;
    static inline Ref<VantorCmtCameraScale> s_Latest;

    float Fov = 1;                  // vertical, in degrees
    float FirstMotionDuration = 0;  // seconds until it has zoomed to Fov
    float LastMotionDuration = 0;   // seconds before the end at which it jumps back
};
