#pragma once

#include "client/ui/effects/TweenBetweenObjects.h"

// Flies something of the user interface to where one sees an object of the scene, for scripts. Either may move meanwhile.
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
