#pragma once

#include "client/assets/pools/PoolRootType.h"

class SceneObject;

// Below which objects the copies of pools stand: the scene's own object of that name, else one that stays when scenes change.
class PoolRoots {
public:
    static SceneObject* GetActorRoot();
    static SceneObject* GetSkillRoot();
    static SceneObject* GetPSRoot();  // of effects
    static SceneObject* GetPoolRoot(PoolRootType type) { return type == PoolRootType::ACTOR ? GetActorRoot() : GetSkillRoot(); }
};
