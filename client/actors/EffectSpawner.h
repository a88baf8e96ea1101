#pragma once

#include <string>

class PoolCtrl;
class SceneObject;

// Starts effects, out of the pools of their templates. Its functions return nothing, and log an error, when there is no such template, or
// when it isn't loaded.
class EffectSpawner {
public:
    // Starts an effect, a copy of the template with this name, at the position of the parent, if there is one. Returns nothing, and
    // logs an error, when the template isn't loaded: see PreloadPrefabListAsync of the ResourceManager. If there is no pool of this
    // name yet, an object that is passed as original can stand in for the template. After delayReleaseTime, by default 15 seconds, the
    // effect goes back to its pool; with 0, the caller has to release it. With canPause, this time stands still while the battle is
    // paused. With useParent, and a parent that belongs to a character, the effect becomes a child of the parent, and is released with
    // the character at the latest. With useParent and any other parent, the effect is below the root of its template's pool. The
    // parent only becomes that root if the pool is new, or if its former root was destroyed.
    static PoolCtrl* CreateEffect(const std::string& name, SceneObject* parent = nullptr, bool useParent = false,
                                  float delayReleaseTime = 15, bool canPause = false, SceneObject* original = nullptr);
    // Starts an effect, a copy of the template with this name, at a place in the world. It goes back to its pool after
    // delayReleaseTime seconds; with 0, the caller has to release it.
    static PoolCtrl* PlayEffectOnPosition(const std::string& name, float x, float y, float z, float delayReleaseTime = 15);
};
