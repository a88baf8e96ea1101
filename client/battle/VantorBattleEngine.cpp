#include "client/battle/VantorBattleEngine.h"

#include "client/assets/pools/PoolCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/log/Log.h"

namespace {

SceneObject* FindOrCreate(Ref<SceneObject>& root, const char* name) {
    if (!root)
        root = SceneObject::Find(name);
    if (!root) {
        root = SceneObject::Create(name);
        root->KeepAcrossLoads();
    }
    return root.Get();
}

}  // namespace

SceneObject* VantorBattleEngine::GetActorRoot() { return FindOrCreate(ActorRootNode, "ActorRoot"); }
SceneObject* VantorBattleEngine::GetSkillRoot() { return FindOrCreate(SkillRootNode, "SkillRoot"); }
SceneObject* VantorBattleEngine::GetPSRoot() { return FindOrCreate(PSRootNode, "ParticleSystemRoot"); }

PoolCtrl* VantorBattleEngine::CreateEffect(const std::string& name, SceneObject* parent, bool useParent, float delayReleaseTime,
                                           bool canPause, SceneObject* original) {
    SceneObject* const root = useParent && parent ? parent : GetPSRoot();
    const std::shared_ptr<GameObjectPool> pool = PoolModule::Instance().CreatePool(name, original, 1, false, root, nullptr);
    if (!pool) {
        Log::Error("CreateEffect:kPool == null");
        return nullptr;
    }
    SceneObject* const effect = pool->Spawn((parent ? parent : GetPSRoot())->GetTransform().Position(), {});
    if (!effect) {
        Log::Error("Create ParticleSystem Spawn failed:" + name);
        return nullptr;
    }
    PoolCtrl* control = effect->GetComponent<PoolCtrl>();
    if (!control)
        control = effect->AddComponent<PoolCtrl>();
    control->SetReleaseFunc({pool.get(), &GameObjectPool::UnSpawn});
    control->Initialize(canPause);
    for (Component* const particles : effect->GetComponentsInChildren(Class<ParticleSystem>::Info()))
        static_cast<ParticleSystem*>(particles)->Play();
    if (delayReleaseTime != 0)
        control->Release(delayReleaseTime);
    return control;
}
