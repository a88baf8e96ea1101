#include "client/battle/camera/VantorCmtCameraTimers.h"

#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtCameraTimers::Play() {
    VantorCmtBase::Play();
    BreakOff();  // when the timeline loops, the timers of its previous round may still run
    const auto hub = CameraModule::Instance();
    m_Camera = hub ? hub->GetCamera() : nullptr;
    if (!m_Camera)
        return;
    m_FovBefore = hub->Fov();
    Begin(*hub, Timers);
}

void VantorCmtCameraTimers::OnFrame() {
    if (!IsPause() && CameraModule::InstanceFor(m_Camera))
        Timers.OnUpdate(Clock::DeltaTime());
}

void VantorCmtCameraTimers::BreakOff() {
    bool isUnfinished = false;
    Timers.Foreach([&isUnfinished](const Timer& timer) { isUnfinished |= !timer.IsFinish(); });
    Timers.Clear();
    if (!isUnfinished)
        return;
    if (const auto hub = CameraModule::InstanceFor(m_Camera))
        PutBack(*hub);
    else if (m_Camera)
        m_Camera->SetFieldOfView(m_FovBefore);  // the player has left the camera's scene, and may come again
}

const Class<VantorCmtCameraTimers> VantorCmtCameraTimers::s_Class("VantorCmtCameraTimers", [](Builder<VantorCmtCameraTimers>& c) {
    c.Base<VantorCmtBase>();
});
