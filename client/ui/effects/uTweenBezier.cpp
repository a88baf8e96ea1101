/*
 * Moves a transform or a rectangle along a Bézier curve. Each step of the tween goes through
 * OnTweenUpdate to SetValue, which computes the point and applies it in one of three ways. Begin
 * only sets the tween up, and until SetPath has supplied the points, steps move nothing.
 */
#include "client/ui/effects/uTweenBezier.h"

#include "client/ui/panels/UIManager.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

uTweenBezier* uTweenBezier::Begin(SceneObject& object, bool isUIRT, float duration, float delay) {
    auto* const tween = uTweener::Begin<uTweenBezier>(object, duration);
    if (!tween)
        return nullptr;
    tween->SetValue(0);
    tween->delay = delay;
    tween->target = &object.GetTransform();
    // Has to be set before SetPath is called, which reads it to decide whether to convert the
    // points.
    tween->isUIRT = isUIRT;
    tween->EndIfInstant();
    return tween;
}

// Needs at least one point, because it reads the first; the public overloads pass three or four.
void uTweenBezier::SetPath(std::vector<Vector3> points) {
    if (isUIRT) {
        for (Vector3& point : points)
            point /= UIManager::ScreenWidthScale();
        if (RectTransform* const rect = CachedRectTransform())
            rect->SetAnchoredPosition(Vector2(points.front()));
    }
    path = std::move(points);
}

std::optional<Vector3> uTweenBezier::GetBezierPoint(float t) const {
    if (path.size() < 3)
        return {};
    return path.size() == 4 ? GetBezierPoint(t, path[0], path[1], path[2], path[3]) : GetBezierPoint(t, path[0], path[1], path[2]);
}

Vector3 uTweenBezier::GetBezierPoint(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2) {
    const float u = 1 - t;
    // The weights add up to 1: at t = 0.5 they are 0.25, 0.5 and 0.25, so the curve is drawn
    // towards p1 without reaching it.
    return u * u * p0 + 2 * u * t * p1 + t * t * p2;
}

Vector3 uTweenBezier::GetBezierPoint(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3) {
    const float u = 1 - t;
    // At t = 0.5 the weights are 0.125, 0.375, 0.375 and 0.125.
    return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
}

void uTweenBezier::OnStarted() {
    // Leaves out the first step, which the base class makes here: the path may still be missing.
    if (!target)
        target = &GetTransform();
}

// Only the tween's own steps are limited, so an eased factor of 1.1 stops at the end. Scripts that
// set the value directly can go beyond it.
void uTweenBezier::OnTweenUpdate(float factor, bool) { SetValue(Math::Clamp01(factor)); }

void uTweenBezier::SetValue(float t) {
    // Kept even if there is no target or path yet, so Value returns what was last set.
    m_Value = t;
    const std::optional<Vector3> point = GetBezierPoint(t);
    if (!target || !point)
        return;
    // isUIRT takes precedence: if it is set, isWorld has no effect.
    if (isUIRT) {
        if (RectTransform* const rect = CachedRectTransform())
            rect->SetAnchoredPosition(Vector2(*point));
    } else if (isWorld) {
        target->SetPosition(*point);
    } else {
        target->SetLocalPosition(*point);
    }
}

// Despite the name, the rectangle is looked up at each call.
RectTransform* uTweenBezier::CachedRectTransform() const { return RectTransform::Of(&GetTransform()); }

void uTweenBezier::DrawPath() const {
    for (const Vector3& point : path)
        EditorOverlay::DrawWireSphere(point, 1);
}

const Class<uTweenBezier> uTweenBezier::s_Class("Motiva.uTweenBezier", [](Builder<uTweenBezier>& c) {
    c.Base<uTweener>();
    c.Field("target", &uTweenBezier::target);
    c.Field("path", &uTweenBezier::path);
    c.Field("isWorld", &uTweenBezier::isWorld);
    c.Field("isUIRT", &uTweenBezier::isUIRT);
    c.Property("value", &uTweenBezier::Value, &uTweenBezier::SetValue);
    c.Property("cachedRectTransform", &uTweenBezier::CachedRectTransform);
    // A pointer to a function doesn't carry its default arguments, so those for duration and delay
    // are given again here.
    c.Function("Begin", &uTweenBezier::Begin, Defaults(1, 0));
    c.Function("SetPath", Overload<const Vector3&, const Vector3&, const Vector3&>(&uTweenBezier::SetPath));
    c.Function("SetPath", Overload<const Vector3&, const Vector3&, const Vector3&, const Vector3&>(&uTweenBezier::SetPath));
    c.Function("GetBezierPoint", Overload<float>(&uTweenBezier::GetBezierPoint));
    c.Function("GetBezierPoint", Overload<float, const Vector3&, const Vector3&, const Vector3&>(&uTweenBezier::GetBezierPoint));
    // Takes an instance, which it doesn't use, and passes the rest to the static function for four
    // points.
    c.Function("GetBezierPoint", [](uTweenBezier&, float t, const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3) {
        return GetBezierPoint(t, p0, p1, p2, p3);
    });
    c.Function("DrawPath", &uTweenBezier::DrawPath);
    for (const char* function : {"Begin", "SetPath", "GetBezierPoint"})
        c.OneErrorText(function);
});
