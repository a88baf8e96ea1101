#pragma once

#include "client/anim/TimerMgr.h"
#include "client/battle/commands/VantorCmtBase.h"

class Camera;
class CameraModule;

// A command that changes the main camera by timers, wherever the camera goes meanwhile. They run on when the command has ended, but not
// without its timeline: then the camera is as it was before.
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
    Ref<Camera> m_Camera;  // for which they are
};
