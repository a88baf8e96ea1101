#include "client/battle/camera/VantorCmtCameraScale.h"

#include "client/battle/camera/CameraScaleTimer.h"
#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtCameraScale::Begin(CameraModule& hub, TimerMgr& timers) {
    if (s_Latest && s_Latest != this)
        s_Latest->BreakOff();  // two at once would each restore the other's zoom in the end
    s_Latest = this;
    m_FovBefore = hub.Fov();
    hub.GetCamera()->SetFieldOfView(m_FovBefore);  // without what a shake adds to it: the timers save what the camera has
    const float time = End - Start;
    const bool isHalved = FirstMotionDuration == 0 && LastMotionDuration == 0;
    const float first = isHalved ? time * 0.5f : FirstMotionDuration, last = isHalved ? first : LastMotionDuration;
    const auto there = std::make_shared<CameraScaleTimer>(0.0f, Fov, first);
    const auto back = std::make_shared<CameraScaleTimer>(time - last, last);
    if (!isHalved)
        back->EventInit.Add({this, [there] { there->Stop(); }});  // the way there may take longer than there is time
    // While both timers run, the one that is added last sets the field of view.
    timers.AddTimer(isHalved ? back : there);
    timers.AddTimer(isHalved ? there : back);
}

void VantorCmtCameraScale::PutBack(CameraModule& hub) { hub.SetFov(m_FovBefore); }

const Class<VantorCmtCameraScale> VantorCmtCameraScale::s_Class("VantorCmtCameraScale", [](Builder<VantorCmtCameraScale>& c) {
    c.Base<VantorCmtCameraTimers>();
    c.Saved("Fov", &VantorCmtCameraScale::Fov);
    c.Saved("FirstMotionDuration", &VantorCmtCameraScale::FirstMotionDuration);
    c.Saved("LastMotionDuration", &VantorCmtCameraScale::LastMotionDuration);
});
