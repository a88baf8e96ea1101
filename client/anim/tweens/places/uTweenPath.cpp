/*
 * Moves a transform along a Catmull-Rom spline. The start turns the path into control points, and
 * each step then looks up a point on the curve and puts the target there. Until the control points
 * are built, setting the value only stores it.
 */
#include "client/anim/tweens/places/uTweenPath.h"

#include "engine/draw/EditorOverlay.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>

std::vector<Vector3> uTweenPath::BuildCRSplinePath(const std::vector<Vector3>& points) {
    if (points.size() < 2)
        return {};
    const Vector3 &first = points.front(), &last = points.back();
    const Vector3 &second = points[1], &lastButOne = points[points.size() - 2];
    const bool isClosed = first == last;
    // Each section needs a neighbour on both sides, so the ends get an extra point. An open path
    // is continued straight on: 0 and 10 on an axis become -10, 0, 10, 20. A closed one borrows
    // the neighbour from its other end, so that the curve has no kink there.
    std::vector<Vector3> result{isClosed ? lastButOne : first + (first - second)};
    result.insert(result.end(), points.begin(), points.end());
    result.push_back(isClosed ? second : last + (last - lastButOne));
    return result;
}

std::optional<Vector3> uTweenPath::CRSpline(float t, const std::vector<Vector3>& controlPoints) {
    if (controlPoints.size() < 4)
        return {};
    // Four control points make one section, and each further one adds another: 7 make 4, numbered
    // 0 to 3.
    const std::size_t lastSection = controlPoints.size() - 4;
    const float place = t * static_cast<float>(lastSection + 1);
    // With 4 sections, t = 0.5 gives place 2: section 2, u = 0. At t = 1, place 4 is held to
    // section 3 with u = 1, the end of the curve. Beyond the ends, u leaves 0 to 1 and the outer
    // section is extended.
    const float section = std::max(0.0f, std::min(std::floor(place), static_cast<float>(lastSection)));
    const float u = place - section;
    // Above 16 million, a float can't hold every integer, and may round up to a section that doesn't exist.
    const Vector3* const q = &controlPoints[std::min(static_cast<std::size_t>(section), lastSection)];
    const Vector3 &a = q[0], &b = q[1], &c = q[2], &d = q[3];
    // Gives b for u = 0 and c for u = 1, so the curve passes through the path's points; a and d
    // only shape it.
    return 0.5f * ((-a + 3 * b - 3 * c + d) * (u * u * u) + (2 * a - 5 * b + 4 * c - d) * (u * u) + (-a + c) * u + 2 * b);
}

void uTweenPath::OnStarted() {
    // Leaves out the first step, which other tweens do here: it comes with the first frame.
    splinePoints = BuildCRSplinePath(path);
    if (!target)
        target = &GetTransform();
}

// The clamp is here and not in SetValue, so a direct call can still go beyond the ends.
void uTweenPath::OnTweenUpdate(float factor, bool) { SetValue(Math::Clamp01(factor)); }

void uTweenPath::SetValue(float t) {
    m_Value = t;
    const std::optional<Vector3> point = GetCRSPoint(t);
    if (!target || !point)
        return;
    if (isWorld)
        target->SetPosition(*point);
    else
        target->SetLocalPosition(*point);
}

void uTweenPath::OnDrawGizmos() const {
    for (const Vector3& point : path)
        EditorOverlay::DrawWireSphere(point, 1);
}

const Class<uTweenPath> uTweenPath::s_Class("Motiva.uTweenPath", [](Builder<uTweenPath>& c) {
    c.Base<uTweener>();
    c.Field("target", &uTweenPath::target);
    c.Field("path", &uTweenPath::path);
    c.Field("isWorld", &uTweenPath::isWorld);
    c.Property("value", &uTweenPath::Value, &uTweenPath::SetValue);
    c.Function("BuildCRSplinePath", &uTweenPath::BuildCRSplinePath);
    c.Function("CRSpline", &uTweenPath::CRSpline);
    c.Function("GetCRSPoint", &uTweenPath::GetCRSPoint);
    c.Function("OnDrawGizmos", &uTweenPath::OnDrawGizmos);
});
