#include "client/demos/splines/BezierPath.h"

#include <cmath>

BezierPath::BezierPath(SplinePoint finalPoint, float duration, Callback<void()> onComplete)
    : m_FinalPoint(std::move(finalPoint)), m_Duration(duration), m_OnComplete(std::move(onComplete)) {}

Vector3 BezierPath::UpdateBezierPath(float deltaTime) {
    m_ElapsedTime += deltaTime;
    if (m_ElapsedTime > m_Duration || !(m_Duration > 0)) {
        m_OnComplete();  // it may give the path another end
        return FinalPoint();
    }
    return PointAt(GetNormalizedTime());
}

Vector3 BezierPath::UpdateBezierPathAtSpeed(float deltaTime, float speed) {
    const float parametric = GetParametricSpeed();
    // Where the derivative is zero, as at a beginning with two points in one place, no speed leads on: so this goes on by time.
    if (parametric == 0)
        return UpdateBezierPath(speed == 0 ? 0 : std::copysign(deltaTime, speed));
    return UpdateBezierPath(m_Duration * deltaTime * speed / parametric);
}

Vector3 BezierPath::GetTangent() const { return IsOnCurve() ? DerivativeAt(GetNormalizedTime()).Normalized() : Vector3(); }
