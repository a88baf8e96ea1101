/*
 * Reads and writes the transform directly, so the value also shows moves that others make.
 */
#include "client/anim/tweens/places/uTweenLocalPosition.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

Vector3 uTweenLocalPosition::Value() const { return GetTransform().LocalPosition(); }
void uTweenLocalPosition::SetValue(const Vector3& value) { GetTransform().SetLocalPosition(value); }

const Class<uTweenLocalPosition> uTweenLocalPosition::s_Class("Motiva.uTweenLocalPosition", [](Builder<uTweenLocalPosition>& c) {
    c.Base<uTween<Vector3>>();
    // Begin has no default arguments in C++, so they are given here: duration 1, delay 0.
    c.Function("Begin", &uTweenLocalPosition::Begin, Defaults(1, 0));
    c.OneErrorText("Begin");
});
