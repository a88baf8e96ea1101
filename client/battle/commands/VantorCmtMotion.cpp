/*
 * Counts the seconds played and passes them to the derived class's Step in each frame; Stop calls
 * Finish, whatever time was reached.
 */
#include "client/battle/commands/VantorCmtMotion.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

void VantorCmtMotion::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    m_ElapsedTime = 0;
}

void VantorCmtMotion::OnFrame() {
    if (!IsPlaying() || IsPause())
        return;
    if (SceneObject* const owner = Owner())
        Step(owner->GetTransform(), m_ElapsedTime);
    // Added after Step, so the first Step gets 0. The time also goes on without an owner.
    m_ElapsedTime += Clock::DeltaTime();
}

void VantorCmtMotion::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    if (SceneObject* const owner = Owner())
        Finish(owner->GetTransform());
}

const Class<VantorCmtMotion> VantorCmtMotion::s_Class("VantorCmtMotion", [](Builder<VantorCmtMotion>& c) { c.Base<VantorCmtBase>(); });
