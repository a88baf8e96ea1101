#include "client/battle/commands/VantorCmtPauseAnimation.h"

#include "client/actors/VantorActorCtrl.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtPauseAnimation::Play() {
    VantorCmtBase::Play();
    if (IsSomebodyElse(*OwnerCtrl))
        return;
    OwnerCtrl->PlayAnim(AnimType::IDLE);
    OwnerCtrl->PauseAnime(true);
}

void VantorCmtPauseAnimation::Show(bool visible) { OwnerCtrl->PauseAnime(visible); }

// Ends the pause even if the character is used for somebody else by now: else they would stand still for ever.
void VantorCmtPauseAnimation::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    if (OwnerCtrl)
        OwnerCtrl->PauseAnime(false);
}

const Class<VantorCmtPauseAnimation> VantorCmtPauseAnimation::s_Class("VantorCmtPauseAnimation", [](Builder<VantorCmtPauseAnimation>& c) {
    c.Base<VantorCmtBase>();
});
