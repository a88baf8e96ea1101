#include "client/demos/splines/BezierPath.h"

#include <cmath>

BezierPath::BezierPath(SplinePoint finalPoint, float duration, Callback<void()> onComplete)
    : m_FinalPoint(std::move(finalPoint)), m_Duration(duration), m_OnComplete(std::move(onComplete)) {}

Vector3 BezierPath::UpdateBezierPath(float deltaTime) {
    m_ElapsedTime += deltaTime;
    if (m_ElapsedTime > m_Duration || !(m_Duration > 0)) {
        m_OnComplete();  // the callback may call ResetFinalPoint
        return FinalPoint();
    }
    return PointAt(GetNormalizedTime());
}

Vector3 BezierPath::UpdateBezierPathAtSpeed(float deltaTime, float speed) {
    const float parametric = GetParametricSpeed();
    // The derivative is zero, for instance, at the beginning of a curve whose first two points are at the same place.
    // No step can be calculated from it, so the path goes on by time there.
    if (parametric == 0)
        return UpdateBezierPath(speed == 0 ? 0 : std::copysign(deltaTime, speed));
    return UpdateBezierPath(m_Duration * deltaTime * speed / parametric);
}

Vector3 BezierPath::GetTangent() const { return IsOnCurve() ? DerivativeAt(GetNormalizedTime()).Normalized() : Vector3(); }
