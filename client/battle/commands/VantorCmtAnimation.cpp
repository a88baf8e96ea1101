/*
 * Starts m_Anim on the owner or the target, and at the command's end stops it or goes over to
 * NONE, as m_Anim and FadeToNone demand. Play and Stop leave the character alone once it is used
 * for somebody else.
 */
#include "client/battle/commands/VantorCmtAnimation.h"

#include "client/actors/VantorActorCtrl.h"
#include "engine/object/Class.h"

const Ref<VantorActorCtrl>& VantorCmtAnimation::Actor() const { return PlayForTarget ? TargetCtrl : OwnerCtrl; }

void VantorCmtAnimation::Play() {
    VantorCmtBase::Play();
    VantorActorCtrl& actor = *Actor();
    if (IsSomebodyElse(actor))
        return;
    if (actor.IsPlayingAnim(AnimType::HURT))
        actor.StopAnim(AnimType::HURT);
    actor.PlayAnim(m_Anim);
}

void VantorCmtAnimation::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    // Stop also comes for commands that have never played, so there may be no actor here.
    const Ref<VantorActorCtrl>& actor = Actor();
    if (!actor || IsSomebodyElse(*actor))
        return;
    if (m_Anim == AnimType::SHOW1 || m_Anim == AnimType::SHOW2 || m_Anim == AnimType::SHOW3)
        actor->StopAnim(m_Anim);
    // Not an alternative to the stop above: SHOW1 with FadeToNone is first stopped, and then NONE
    // is played.
    if (FadeToNone)
        actor->PlayAnim(AnimType::NONE);
}

const Class<VantorCmtAnimation> VantorCmtAnimation::s_Class("VantorCmtAnimation", [](Builder<VantorCmtAnimation>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("m_Anim", &VantorCmtAnimation::m_Anim);
    c.Saved("FadeToNone", &VantorCmtAnimation::FadeToNone);
    c.Saved("PlayForTarget", &VantorCmtAnimation::PlayForTarget);
});
