/*
 * Looks up the pools' parent objects by name when asked and keeps each in a file-wide reference,
 * so the scene is searched only while that reference is empty.
 */
#include "client/assets/pools/PoolRoots.h"

#include "engine/object/SceneObject.h"

namespace {

SceneObject* FindOrCreate(Ref<SceneObject>& root, const char* name) {
    // The reference is also empty again after its object was destroyed.
    if (!root)
        root = SceneObject::Find(name);
    if (!root) {
        root = SceneObject::Create(name);
        root->KeepAcrossLoads();
    }
    return root.Get();
}

Ref<SceneObject> s_ActorRoot, s_SkillRoot, s_PSRoot;

}  // namespace

SceneObject* PoolRoots::GetActorRoot() { return FindOrCreate(s_ActorRoot, "ActorRoot"); }
SceneObject* PoolRoots::GetSkillRoot() { return FindOrCreate(s_SkillRoot, "SkillRoot"); }
SceneObject* PoolRoots::GetPSRoot() { return FindOrCreate(s_PSRoot, "ParticleSystemRoot"); }
