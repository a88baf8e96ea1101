#pragma once

#include "client/anim/tweens/uTween.h"
#include "engine/ui/RectTransform.h"

// Turns a rectangle within its parent, from one rotation to another, in degrees. Easings don't carry it beyond these.
class uTweenRotation : public uTween<Vector3> {
public:
    Ref<RectTransform> target;  // nothing: that of its own object

    static uTweenRotation* Begin(SceneObject& object, const Vector3& from, const Vector3& to, float duration, float delay) {
        return BeginBetween<uTweenRotation>(object, from, to, duration, delay);
    }

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenRotation> s_Class;
};
