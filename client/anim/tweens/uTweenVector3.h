#pragma once

#include "client/anim/tweens/uTween.h"

// Moves a point over time, which scripts read as its value.
class uTweenVector3 : public uTween<Vector3> {
public:
    static uTweenVector3* Begin(SceneObject& object, const Vector3& from, const Vector3& to, float duration, float delay) {
        return BeginBetween<uTweenVector3>(object, from, to, duration, delay);
    }

private:
    static const Class<uTweenVector3> s_Class;
};
