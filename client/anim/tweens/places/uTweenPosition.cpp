/*
 * Moves a rectangle through its anchored position, which is also where the tween's value is read
 * from. Only x and y are passed on, so a z in from or to has no effect.
 */
#include "client/anim/tweens/places/uTweenPosition.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

Vector3 uTweenPosition::Value() const {
    const RectTransform* const rect = CachedRectTransform();
    return rect ? rect->AnchoredPosition() : Vector2();
}

void uTweenPosition::SetValue(const Vector3& value) {
    if (RectTransform* const rect = CachedRectTransform())
        rect->SetAnchoredPosition(Vector2(value));
}

// Warns at the start, as the steps themselves pass over a missing RectTransform silently.
void uTweenPosition::OnStarted() {
    if (!CachedRectTransform())
        Log::Warning("\"" + Name() + "\" has no RectTransform: uTweenPosition doesn't move it. uTweenLocalPosition would");
    // The base makes the first step here, so leaving this out would delay it.
    uTween::OnStarted();
}

const Class<uTweenPosition> uTweenPosition::s_Class("Motiva.uTweenPosition", [](Builder<uTweenPosition>& c) {
    c.Base<uTween<Vector3>>();
    c.Property("cachedRectTransform", &uTweenPosition::CachedRectTransform);
    c.Function("Begin", &uTweenPosition::Begin, Defaults(1, 0));
    c.OneErrorText("Begin");
});
