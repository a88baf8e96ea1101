#include "client/battle/camera/VantorCmtCameraFollow.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/camera/CameraModule.h"
#include "engine/object/Class.h"

void VantorCmtCameraFollow::Play() {
    VantorCmtBase::Play();
    LookAtOwner();
}

void VantorCmtCameraFollow::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    constexpr int SelfRangeAttack = 3;
    if (const auto hub = CameraModule::Instance(); hub && hub->GetCamera())  // null if the camera was destroyed with its scene
        VantorBattleEngine::CameraLookAtPos(SelfRangeAttack, false);
}

// Looks at the owner again after a pause, in which scripts may have turned the camera elsewhere.
void VantorCmtCameraFollow::OnPause(bool pause) {
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    if (!pause)
        LookAtOwner();
}

void VantorCmtCameraFollow::LookAtOwner() const {
    if (!IsSomebodyElse(*OwnerCtrl))
        VantorBattleEngine::CameraLookAtActor(OwnerCtrl.Get(), false);
}

const Class<VantorCmtCameraFollow> VantorCmtCameraFollow::s_Class("VantorCmtCameraFollow", [](Builder<VantorCmtCameraFollow>& c) {
    c.Base<VantorCmtBase>();
});
