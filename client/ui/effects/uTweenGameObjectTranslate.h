#pragma once

#include "client/ui/effects/TweenBetweenObjects.h"

// Moves its object from where another one is at the beginning to where a third one is, which may move meanwhile.
class uTweenGameObjectTranslate : public TweenBetweenObjects {
public:
    static uTweenGameObjectTranslate* Begin(SceneObject& object, SceneObject& from, SceneObject& to, float duration = 1, float delay = 0) {
        return BeginBetween<uTweenGameObjectTranslate>(object, from, to, duration, delay);
    }

protected:
    std::optional<Vector3> Start() override;
    std::optional<Vector3> End() override { return PositionOf(to); }

private:
    static const Class<uTweenGameObjectTranslate> s_Class;
};
