#include "client/battle/VantorBattleEngine.h"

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
