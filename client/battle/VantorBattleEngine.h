#pragma once

#include "engine/object/SceneObject.h"

// The battle's place in the scene: below which objects its characters and effects stand.
class VantorBattleEngine {
public:
    static inline bool IsPause = false;

    // The scene's own object of that name, else one that stays when scenes change.
    static SceneObject* GetActorRoot();
    static SceneObject* GetSkillRoot();
    static SceneObject* GetPSRoot();

private:
    static inline Ref<SceneObject> ActorRootNode, SkillRootNode, PSRootNode;
};
