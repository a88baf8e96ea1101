#pragma once

#include "client/anim/tweens/uTween.h"

// Moves its object through the world.
class uTweenWorldPosition : public uTween<Vector3> {
public:
    static uTweenWorldPosition* Begin(SceneObject& object, const Vector3& from, const Vector3& to, float duration, float delay) {
        return BeginBetween<uTweenWorldPosition>(object, from, to, duration, delay);
    }

    Vector3 Value() const override;
    void SetValue(const Vector3& value) override;

private:
    static const Class<uTweenWorldPosition> s_Class;
};
