/*
 * A tween whose value is the object's local position itself: it keeps no copy, so setting the
 * value moves the object at once.
 */
#pragma once

#include "client/anim/tweens/uTween.h"

// Moves its object within its parent.
class uTweenLocalPosition : public uTween<Vector3> {
public:
    static uTweenLocalPosition* Begin(SceneObject& object, const Vector3& from, const Vector3& to, float duration, float delay) {
        return BeginBetween<uTweenLocalPosition>(object, from, to, duration, delay);
    }

    Vector3 Value() const override;
    void SetValue(const Vector3& value) override;

private:
    static const Class<uTweenLocalPosition> s_Class;
};
