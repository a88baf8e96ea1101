#pragma once

#include "client/anim/tweens/uTween.h"
#include "engine/ui/RectTransform.h"

// Changes the anchored position of its RectTransform, x and y.
class uTweenPosition : public uTween<Vector3> {
public:
    static uTweenPosition* Begin(SceneObject& object, const Vector3& from, const Vector3& to, float duration = 1, float delay = 0) {
        return BeginBetween<uTweenPosition>(object, from, to, duration, delay);
    }

    // The RectTransform of the tween's object.
    RectTransform* CachedRectTransform() const { return RectTransform::Of(&GetTransform()); }

    Vector3 Value() const override;
    void SetValue(const Vector3& value) override;

    void OnStarted() override;

private:
    static const Class<uTweenPosition> s_Class;
};
