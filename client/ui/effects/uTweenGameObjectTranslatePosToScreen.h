#pragma once

#include "client/ui/effects/TweenBetweenObjects.h"

// Moves an element of the user interface from another element to an object of the scene: to where the player sees the point one unit
// above this object. Both may move meanwhile.
// For scripts; content uses uTweenGameObject.
class uTweenGameObjectTranslatePosToScreen : public TweenBetweenObjects {
public:
    static uTweenGameObjectTranslatePosToScreen* Begin(SceneObject& object, SceneObject& from, SceneObject& to, float duration = 1,
                                                       float delay = 0) {
        return BeginBetween<uTweenGameObjectTranslatePosToScreen>(object, from, to, duration, delay);
    }

protected:
    std::optional<Vector3> End() override { return OnScreenAbove(to); }

private:
    static const Class<uTweenGameObjectTranslatePosToScreen> s_Class;
};
