#pragma once

#include "engine/object/SceneObject.h"

#include <string>

class PoolCtrl;

// The battle's place in the scene: below which objects its characters and effects stand.
class VantorBattleEngine {
public:
    static inline bool IsPause = false;

    // The scene's own object of that name, else one that stays when scenes change.
    static SceneObject* GetActorRoot();
    static SceneObject* GetSkillRoot();
    static SceneObject* GetPSRoot();

    // Starts the particles of that template, at the parent if there is one, and below it if the pool is made for that. It
    // goes back by itself after the delay, or with 0 when its owner releases it. None when there is no such effect, which
    // is logged.
    static PoolCtrl* CreateEffect(const std::string& name, SceneObject* parent = nullptr, bool useParent = false,
                                  float delayReleaseTime = 15, bool canPause = false, SceneObject* original = nullptr);

private:
    static inline Ref<SceneObject> ActorRootNode, SkillRootNode, PSRootNode;
};
