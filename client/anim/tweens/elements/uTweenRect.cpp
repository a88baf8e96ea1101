/*
 * Resizes a rectangle step by step, with the tween's own value as the place where each new size is
 * kept.
 */
#include "client/anim/tweens/elements/uTweenRect.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

uTweenRect* uTweenRect::Begin(RectTransform& rect, const Vector2& from, const Vector2& to, float duration, float delay) {
    return BeginBetween<uTweenRect>(rect.GetSceneObject(), from, to, duration, delay);
}

void uTweenRect::OnTweenUpdate(float factor, bool) {
    // Has to come first: the size delta is read back from Value(). Without a RectTransform, the
    // value still moves on.
    SetValue(Between(factor));
    if (RectTransform* const rect = CacheRectTransform())
        rect->SetSizeDelta(Value());
}

const Class<uTweenRect> uTweenRect::s_Class("Motiva.uTweenRect", [](Builder<uTweenRect>& c) {
    c.Base<uTween<Vector2>>();
    c.Property("cacheRectTransform", &uTweenRect::CacheRectTransform);
    c.Function("Begin", &uTweenRect::Begin);
});
