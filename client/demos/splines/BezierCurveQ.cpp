/*
 * Supplies BezierPath with the point and the derivative of a quadratic curve, from two points held
 * here and the end point held there.
 */
#include "client/demos/splines/BezierCurveQ.h"

BezierCurveQ::BezierCurveQ(SplinePoint p0, SplinePoint p1, SplinePoint p2, float duration, Callback<void()> onComplete)
    : BezierPath(std::move(p2), duration, std::move(onComplete)), m_P0(std::move(p0)), m_P1(std::move(p1)) {}

Vector3 BezierCurveQ::PointAt(float t) const {
    const float u = 1 - t;
    const Vector3 p1 = m_P1->Position();
    return u * (u * m_P0->Position() + t * p1) + t * (u * p1 + t * FinalPoint());
}

Vector3 BezierCurveQ::DerivativeAt(float t) const {
    const float u = 1 - t;
    // At t = 0.25 the weights are -1.5, 1 and 0.5, which add up to 0.
    return ((u * -2) * m_P0->Position() + ((u - t) + (u - t)) * m_P1->Position()) + (t + t) * FinalPoint();
}
