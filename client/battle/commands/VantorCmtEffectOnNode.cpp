/*
 * Plays a pooled effect at a node of the owner's or the target's model. Play gets the effect from
 * BeginEffect and lets Place align it, Show switches it on and off while it is out of its pool,
 * and Stop hands it to EndEffect. With IsFollow it is hung below the node, unless the character is
 * in its pool.
 */
#include "client/battle/commands/VantorCmtEffectOnNode.h"

#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/object/Class.h"

const Ref<VantorActorCtrl>& VantorCmtEffectOnNode::Actor() const { return EffectTarget == eEffectTarget::TARGET ? TargetCtrl : OwnerCtrl; }

void VantorCmtEffectOnNode::Play() {
    VantorCmtBase::Play();
    VantorActorCtrl& actor = *Actor();
    SceneObject* const node = actor.GetRoot(EffectNode);
    if (IsSomebodyElse(actor))
        return;
    // The effect begins even if the model has no such node; it then stays where BeginEffect has
    // put it.
    if (PoolCtrl* const effect = BeginEffect(nullptr, TimeLineCtrl->IsCanPause); effect && node)
        Place(*effect, actor, *node);
}

void VantorCmtEffectOnNode::Place(PoolCtrl& effect, const VantorActorCtrl& actor, SceneObject& node) const {
    Transform& transform = effect.GetTransform();
    // An effect that follows takes the node's real position, even that of a hidden character,
    // since it moves along with it. One that stays behind takes the position the node would have
    // if shown.
    transform.SetPosition(IsFollow ? node.GetTransform().Position() : PlaceOf(node));
    transform.SetForward(actor.GetTransform().Forward());
    transform.SetLocalScale(OwnerCtrl->GetTransform().LocalScale());
    actor.ShowWithIt(effect.GetSceneObject());
    if (!IsFollow || actor.IsInPool())
        return;
    effect.GetSceneObject().SetParent(&node);
    // Has to come after SetParent: only then is the rotation relative to the node. It replaces the
    // direction set above.
    if (IsResetRot)
        transform.SetLocalRotation(Quaternion::Identity);
}

void VantorCmtEffectOnNode::Stop(bool immediately) {
    VantorCmtEffect::Stop(immediately);
    EndEffect(immediately ? 0 : DelayReleaseTime);
}

void VantorCmtEffectOnNode::Show(bool visible) {
    if (PoolCtrl* const effect = Effect())
        effect->GetSceneObject().SetActive(visible);
}

static const Class<VantorCmtEffectOnNode::eEffectTarget> s_EffectTarget("VantorCmtEffectOnNode.eEffectTarget");

const Class<VantorCmtEffectOnNode> VantorCmtEffectOnNode::s_Class("VantorCmtEffectOnNode", [](Builder<VantorCmtEffectOnNode>& c) {
    c.Base<VantorCmtEffect>();
    c.Saved("EffectTarget", &VantorCmtEffectOnNode::EffectTarget);
    c.Saved("EffectNode", &VantorCmtEffectOnNode::EffectNode);
    c.Saved("IsFollow", &VantorCmtEffectOnNode::IsFollow);
    c.Saved("IsResetRot", &VantorCmtEffectOnNode::IsResetRot);
    c.Saved("DelayReleaseTime", &VantorCmtEffectOnNode::DelayReleaseTime);
});
