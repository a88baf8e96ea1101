#include "client/anim/tweens/places/uTweenWorldPosition.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

Vector3 uTweenWorldPosition::Value() const { return GetTransform().Position(); }
void uTweenWorldPosition::SetValue(const Vector3& value) { GetTransform().SetPosition(value); }

const Class<uTweenWorldPosition> uTweenWorldPosition::s_Class("Motiva.uTweenWorldPosition", [](Builder<uTweenWorldPosition>& c) {
    c.Base<uTween<Vector3>>();
    c.Function("Begin", &uTweenWorldPosition::Begin, Defaults(1, 0));
    c.OneErrorText("Begin");
});
