/*
 * Mixes two sets of angles and turns the rectangle to the result.
 */
#include "client/anim/tweens/places/uTweenRotation.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void uTweenRotation::OnTweenUpdate(float factor, bool) {
    // Each axis is mixed as a plain number: from 350 to 10, the halfway point is 180, not 0.
    if (RectTransform* const rect = target ? target.Get() : RectTransform::Of(&GetTransform()))
        rect->SetLocalEulerAngles(Lerp(from, to, factor));
}

const Class<uTweenRotation> uTweenRotation::s_Class("Motiva.uTweenRotation", [](Builder<uTweenRotation>& c) {
    c.Base<uTween<Vector3>>();
    c.Saved("target", &uTweenRotation::target);
});
