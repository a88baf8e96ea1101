/*
 * Scales a rectangle, with its local scale as the tween's value, read anew at each call.
 */
#include "client/anim/tweens/places/uTweenScale.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

Vector3 uTweenScale::Value() const {
    const RectTransform* const rect = CachedRectTransform();
    // Without a RectTransform, the value is a default Vector3, whatever was set before.
    return rect ? rect->LocalScale() : Vector3();
}

void uTweenScale::SetValue(const Vector3& value) {
    if (RectTransform* const rect = CachedRectTransform())
        rect->SetLocalScale(value);
}

void uTweenScale::OnStarted() {
    // Said once at the start, because SetValue does nothing without a RectTransform and doesn't
    // report it.
    if (!CachedRectTransform())
        Log::Warning("\"" + Name() + "\" has no RectTransform: uTweenScale doesn't change it");
    // Makes the first step, so it comes after the warning.
    uTween::OnStarted();
}

const Class<uTweenScale> uTweenScale::s_Class("Motiva.uTweenScale", [](Builder<uTweenScale>& c) {
    c.Base<uTween<Vector3>>();
    c.Property("cachedRectTransform", &uTweenScale::CachedRectTransform);
    c.Function("Begin", &uTweenScale::Begin, Defaults(1, 0));
    c.OneErrorText("Begin");
});
