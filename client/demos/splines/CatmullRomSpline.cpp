/*
 * Evaluates a Catmull-Rom curve from the four front control points. UpdateCurveAtSpeed uses the
 * current tangent to turn a speed into a step of the curve's parameter; UpdateCurve takes that
 * step and drops the front point when a piece is done. The derivative methods use the same points
 * and m_CurrentTime, so they describe the place reached by the last update.
 */
#include "client/demos/splines/CatmullRomSpline.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr std::size_t Needed = 4;  // control points on which each piece of the curve depends

}  // namespace

CatmullRomSpline::CatmullRomSpline(const std::vector<SplinePoint>& controlPoints, Callback<void()> onComplete)
    : m_ControlPoints(controlPoints.begin(), controlPoints.end()), m_OnComplete(std::move(onComplete)) {
    if (controlPoints.size() < Needed || std::ranges::count(controlPoints, nullptr))
        throw RangeError("Null or not enough control points.");
}

void CatmullRomSpline::AddVector(SplinePoint point) {
    if (!point)
        throw RangeError("A spline can't go through a missing control point.");
    m_ControlPoints.push_back(std::move(point));
}

Vector3 CatmullRomSpline::UpdateCurveAtSpeed(float deltaTime, float speed) {
    const float length = GetTangentAtCurrentTime().Length();
    if (!std::isfinite(length))
        return At(m_ControlPoints.size() - 2);
    // The tangent is twice the derivative, so the speed is doubled too. With points at x = 0, 1,
    // 2, 3 the length is 2: speed 3 for 0.1 s gives a step of 0.3, which is 0.3 units. The lower
    // bound avoids dividing by zero.
    return UpdateCurve((speed + speed) / std::max(length, 1e-5f) * deltaTime);
}

Vector3 CatmullRomSpline::UpdateCurve(float deltaTime) {
    if (m_ReachedEndOfCurve)
        return At(1);
    m_CurrentTime += deltaTime;
    if (m_CurrentTime > 1) {
        // What goes beyond 1 is discarded, so 0.9 + 0.3 restarts at 0, exactly on the control
        // point that has just become the second.
        m_CurrentTime = 0;
        m_ControlPoints.pop_front();
        if (m_ControlPoints.size() < Needed) {
            // Set before the callback, which therefore already sees the end as reached. The
            // callback must not destroy the spline, as the list is read again afterwards.
            m_ReachedEndOfCurve = true;
            m_OnComplete();
            return At(1);
        }
    }
    const float t = m_CurrentTime;
    const Vector3 p0 = At(0), p1 = At(1), p2 = At(2), p3 = At(3);
    const Vector3 a = 2 * p1 + (p2 - p0) * t, b = ((2 * p0 - 5 * p1) + 4 * p2) - p3, c = ((3 * p1 - p0) - 3 * p2) + p3;
    return 0.5f * ((a + (b * t) * t) + ((c * t) * t) * t);
}

Vector3 CatmullRomSpline::GetTangentAtCurrentTime() const {
    if (m_ControlPoints.size() < Needed)
        return {};
    const float t = m_CurrentTime;
    const Vector3 p0 = At(0), p1 = At(1), p2 = At(2), p3 = At(3);
    const Vector3 a = p2 - p0, b = 2 * (((2 * p0 - 5 * p1) + 4 * p2) - p3), c = 3 * (((3 * p1 - p0) - 3 * p2) + p3);
    return (a + b * t) + (c * t) * t;
}

Vector3 CatmullRomSpline::Get2ndDerivativeAtCurrentTime() const {
    if (m_ControlPoints.size() < Needed)
        return {};
    const Vector3 p0 = At(0), p1 = At(1), p2 = At(2), p3 = At(3);
    return 2 * (((2 * p0 - 5 * p1) + 4 * p2) - p3) + (6 * (((3 * p1 - p0) - 3 * p2) + p3)) * m_CurrentTime;
}

Vector3 CatmullRomSpline::GetBinormal() const { return Cross(GetTangentAtCurrentTime(), Get2ndDerivativeAtCurrentTime()); }
// This leaves the part of the second derivative that is at right angles to the tangent.
Vector3 CatmullRomSpline::GetNormal() const { return Cross(GetBinormal(), GetTangentAtCurrentTime().Normalized()).Normalized(); }

float CatmullRomSpline::GetCurvature() const {
    const Vector3 tangent = GetTangentAtCurrentTime(), change = Get2ndDerivativeAtCurrentTime();
    const float length = tangent.Length();
    if (length < 0.001f || change.Length() < 0.001f || !std::isfinite(length))
        return 0;
    // Doubling both derivatives makes the product 4 times and the cube 8 times as large, hence
    // half the curvature.
    return Cross(tangent, change).Length() / (length * (length * length));
}
