#pragma once

#include "client/anim/TimerMgr.h"
#include "client/battle/commands/VantorCmtBase.h"

class Camera;
class CameraModule;

// Base of commands that shake or zoom the main camera by timers, while other code may move it. The timers go on after the end of the
// command, but not after that of its timeline, which undoes what they have changed.
class VantorCmtCameraTimers : public VantorCmtBase {
public:
    void Play() override;

    void OnFrame() override;
    void OnDisabled() override { BreakOff(); }

protected:
    virtual void Begin(CameraModule& hub, TimerMgr& timers) = 0;
    virtual void PutBack(CameraModule& hub) = 0;
    void BreakOff();

    float m_FovBefore = 0;

private:
    static const Class<VantorCmtCameraTimers> s_Class;

    TimerMgr Timers;
    Ref<Camera> m_Camera;  // the camera that the timers change
};
