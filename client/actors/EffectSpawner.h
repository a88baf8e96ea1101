#pragma once

#include <string>

class PoolCtrl;
class SceneObject;

// Starts effects, out of the pool of their template. None when there is no such template, which is logged.
class EffectSpawner {
public:
    // Starts the particles of that template, at the parent if there is one. It goes back by itself after the delay, or with 0 when
    // its owner releases it. With useParent, it hangs on a character until that goes. Any other parent has all effects of a template below
    // itself, wherever they are, when it was the first to use it.
    static PoolCtrl* CreateEffect(const std::string& name, SceneObject* parent = nullptr, bool useParent = false,
                                  float delayReleaseTime = 15, bool canPause = false, SceneObject* original = nullptr);
    static PoolCtrl* PlayEffectOnPosition(const std::string& name, float x, float y, float z, float delayReleaseTime = 15);
};
