#include "client/battle/commands/VantorCmtEffect.h"

#include "client/actors/EffectSpawner.h"
#include "client/assets/pools/GameObjectPool.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

void VantorCmtEffect::PreloadSync() {
    if (Prefab)
        m_kEffectPool = CreateCmtPool(Prefab->Name(), PoolRootType::SKILL, Prefab.Get());
}

void VantorCmtEffect::OnDestroyed() { ClearCmtPool(m_kEffectPool); }

std::optional<std::string> VantorCmtEffect::GetPrefabName() const { return Prefab ? std::optional(Prefab->Name()) : std::nullopt; }

void VantorCmtEffect::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    m_kEffectItem = nullptr;
}

PoolCtrl* VantorCmtEffect::BeginEffect(SceneObject* parent, bool canPause) {
    const std::shared_ptr<GameObjectPool> pool = m_kEffectPool;  // a copy, as scripts on the effect may preload the timeline again
    if (!pool) {
        Log::Error("No effect without a Prefab, or in a timeline that was not preloaded: " + ToText(this));
        return nullptr;
    }
    // By name: if the PoolModule has removed the pool as idle, this makes it again.
    m_kEffectItem = EffectSpawner::CreateEffect(pool->Name(), parent, parent != nullptr, 0, canPause, Prefab.Get());
    return m_kEffectItem.Get();
}

PoolCtrl* VantorCmtEffect::Effect() const {
    PoolCtrl* const effect = m_kEffectItem.Get();
    return effect && effect->IsInitialized() ? effect : nullptr;
}

void VantorCmtEffect::EndEffect(float delaySeconds) {
    if (IsPause())  // the end of the pause won't reach the effect any more
        Pause(false);
    PoolCtrl* const effect = Effect();
    m_kEffectItem = nullptr;
    if (!effect)
        return;
    SceneObject& object = effect->GetSceneObject();
    const auto stop = object.IsActive() ? &ParticleSystem::StopOnceSeen : &ParticleSystem::Stop;
    object.SetActive(true);  // else the delay of Release wouldn't be counted
    for (Component* const particles : object.GetComponentsInChildren(Class<ParticleSystem>::Info()))
        (static_cast<ParticleSystem*>(particles)->*stop)();
    effect->Release(delaySeconds);
}

void VantorCmtEffect::OnPause(bool pause) {
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    Pause(pause);
}

// Also ends the pause of an effect that has gone back to its pool: else it would stand still when it comes out again.
void VantorCmtEffect::Pause(bool pause) {
    if (m_kEffectItem && (!pause || m_kEffectItem->IsInitialized()))
        PauseEffects(m_kEffectItem->GetSceneObject(), pause);
}

const Class<VantorCmtEffect> VantorCmtEffect::s_Class("VantorCmtEffect", [](Builder<VantorCmtEffect>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("Prefab", &VantorCmtEffect::Prefab);
});
