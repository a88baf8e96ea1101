#include "client/battle/commands/VantorCmtEffectOnNode.h"

#include "client/battle/VantorBattleEngine.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Class.h"

void VantorCmtEffectOnNode::PreloadSync() {
    if (Prefab)
        m_kEffectPool = CreateCmtPool(Prefab->Name(), PoolRootType::SKILL, Prefab.Get());
}

void VantorCmtEffectOnNode::OnDestroyed() { ClearCmtPool(m_kEffectPool); }

std::optional<std::string> VantorCmtEffectOnNode::GetPrefabName() const { return Prefab ? std::optional(Prefab->Name()) : std::nullopt; }

void VantorCmtEffectOnNode::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    m_kEffectItem = nullptr;
    m_ActorTurn = Actor() ? Actor()->Turn() : 0;
}

const Ref<VantorActorCtrl>& VantorCmtEffectOnNode::Actor() const { return EffectTarget == eEffectTarget::TARGET ? TargetCtrl : OwnerCtrl; }

void VantorCmtEffectOnNode::Play() {
    VantorCmtBase::Play();
    VantorActorCtrl& actor = *Actor();
    SceneObject* const node = actor.GetRoot(EffectNode);
    const bool isNextOne = actor.Turn() != m_ActorTurn && !actor.IsInPool();
    if (!m_kEffectPool || isNextOne)
        return;
    // Named for the case that the pool was cleared as idle.
    m_kEffectItem = VantorBattleEngine::CreateEffect(m_kEffectPool->Name(), nullptr, false, 0, TimeLineCtrl->IsCanPause, Prefab.Get());
    if (m_kEffectItem && node)
        Place(*m_kEffectItem, actor, *node);
}

void VantorCmtEffectOnNode::Place(PoolCtrl& effect, const VantorActorCtrl& actor, SceneObject& node) const {
    Transform& transform = effect.GetTransform();
    Vector3 position = node.GetTransform().Position();
    if (!IsFollow && !actor.IsShow())
        position.y += VantorActorCtrl::HiddenDepth;
    transform.SetPosition(position);
    transform.SetForward(actor.GetTransform().Forward());
    transform.SetLocalScale(OwnerCtrl->GetTransform().LocalScale());
    actor.ShowWithIt(effect.GetSceneObject());
    if (!IsFollow || actor.IsInPool())
        return;
    effect.GetSceneObject().SetParent(&node);
    if (IsResetRot)
        transform.SetLocalRotation(Quaternion::Identity);
}

// None once it went back with its character.
PoolCtrl* VantorCmtEffectOnNode::Effect() const {
    PoolCtrl* const effect = m_kEffectItem.Get();
    return effect && effect->IsInitialized() ? effect : nullptr;
}

void VantorCmtEffectOnNode::Stop(bool immediately) {
    VantorCmtBase::Stop(false);
    if (IsPause())  // its end doesn't reach the effect any more
        Pause(false);
    PoolCtrl* const effect = Effect();
    m_kEffectItem = nullptr;
    if (!effect)
        return;
    SceneObject& object = effect->GetSceneObject();
    object.SetActive(true);  // hidden, it would never run out
    for (Component* const particles : object.GetComponentsInChildren(Class<ParticleSystem>::Info()))
        static_cast<ParticleSystem*>(particles)->Stop();
    effect->Release(immediately ? 0 : DelayReleaseTime);
}

void VantorCmtEffectOnNode::OnPause(bool pause) {
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    Pause(pause);
}

// One that went back to the pool while it stood still has to move, too, when it comes out again.
void VantorCmtEffectOnNode::Pause(bool pause) {
    if (m_kEffectItem && (!pause || m_kEffectItem->IsInitialized()))
        PauseEffects(m_kEffectItem->GetSceneObject(), pause);
}

void VantorCmtEffectOnNode::Show(bool visible) {
    if (PoolCtrl* const effect = Effect())
        effect->GetSceneObject().SetActive(visible);
}

static const Class<VantorCmtEffectOnNode::eEffectTarget> s_EffectTarget("VantorCmtEffectOnNode.eEffectTarget");

const Class<VantorCmtEffectOnNode> VantorCmtEffectOnNode::s_Class("VantorCmtEffectOnNode", [](Builder<VantorCmtEffectOnNode>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("Prefab", &VantorCmtEffectOnNode::Prefab);
    c.Saved("EffectTarget", &VantorCmtEffectOnNode::EffectTarget);
    c.Saved("EffectNode", &VantorCmtEffectOnNode::EffectNode);
    c.Saved("IsFollow", &VantorCmtEffectOnNode::IsFollow);
    c.Saved("IsResetRot", &VantorCmtEffectOnNode::IsResetRot);
    c.Saved("DelayReleaseTime", &VantorCmtEffectOnNode::DelayReleaseTime);
});
