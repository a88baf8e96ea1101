#pragma once

#include "client/assets/pools/PoolRootType.h"

class SceneObject;

// The objects below which pools keep their copies. Each is found by its name, such as "ActorRoot". If there is none in
// the scene, creates one that stays when scenes change.
class PoolRoots {
public:
    static SceneObject* GetActorRoot();  // the parent of characters
    static SceneObject* GetSkillRoot();  // the parent of timelines and their effects
    static SceneObject* GetPSRoot();     // the parent of effects
    static SceneObject* GetPoolRoot(PoolRootType type) { return type == PoolRootType::ACTOR ? GetActorRoot() : GetSkillRoot(); }
};
