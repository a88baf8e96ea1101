#pragma once

#include <string>

class PoolCtrl;
class SceneObject;

// Starts effects, out of the pools of their templates. Its functions return nothing, and log an error, when there is no such template.
class EffectSpawner {
public:
    // Starts an effect at the position of the parent, if there is one. After the delay in seconds, it goes back to its pool; with 0,
    // its owner has to release it. With useParent, it becomes a child of a parent that belongs to a character, and is released with
    // that character at the latest. Any other parent becomes the root of the template's pool if that is new: then all effects of this
    // template are below it.
    static PoolCtrl* CreateEffect(const std::string& name, SceneObject* parent = nullptr, bool useParent = false,
                                  float delayReleaseTime = 15, bool canPause = false, SceneObject* original = nullptr);
    static PoolCtrl* PlayEffectOnPosition(const std::string& name, float x, float y, float z, float delayReleaseTime = 15);
};
