#pragma once

#include "client/ui/effects/TweenBetweenObjects.h"

// Moves an element of the user interface from another element to an object of the scene: to where the player sees the point one unit
// above this object. Both may move meanwhile.
// For content; scripts use uTweenGameObjectTranslatePosToScreen.
class uTweenGameObject : public TweenBetweenObjects {
public:
    static uTweenGameObject* Begin(SceneObject& object, SceneObject& from, SceneObject& to, float duration = 1, float delay = 0) {
        return BeginBetween<uTweenGameObject>(object, from, to, duration, delay);
    }

protected:
    std::optional<Vector3> End() override { return OnScreenAbove(to); }

private:
    static const Class<uTweenGameObject> s_Class;
};
