#pragma once

#include "client/ui/effects/TweenBetweenObjects.h"

// Moves an element of the user interface from one object to where the player sees another one, in the scene. Both may move meanwhile.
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
