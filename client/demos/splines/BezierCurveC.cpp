/*
 * Supplies BezierPath with the point and the first derivative of a cubic curve as weighted sums of
 * four points. BezierPath keeps the time and the end point; positions are read at each call, so a
 * control point that moves bends the curve under way.
 */
#include "client/demos/splines/BezierCurveC.h"

BezierCurveC::BezierCurveC(SplinePoint p0, SplinePoint p1, SplinePoint p2, SplinePoint p3, float duration, Callback<void()> onComplete)
    : BezierPath(std::move(p3), duration, std::move(onComplete)), m_P0(std::move(p0)), m_P1(std::move(p1)), m_P2(std::move(p2)) {}

Vector3 BezierCurveC::PointAt(float t) const {
    const float u = 1 - t;
    const float c0 = u * (u * u), c1 = (t * (u * u)) * 3, c2 = (t * (t * u)) * 3, c3 = t * (t * t);
    return ((c0 * m_P0->Position() + c1 * m_P1->Position()) + c2 * m_P2->Position()) + c3 * FinalPoint();
}

Vector3 BezierCurveC::DerivativeAt(float t) const {
    const float u = 1 - t;
    // The weights add up to 0, so shifting all points together changes nothing: at t = 0.5 they
    // are -0.75, -0.75, 0.75 and 0.75.
    const float d0 = u * (u * -3), d1 = ((u * u) + t * (u * -2)) * 3, d2 = ((t + t) * u - t * t) * 3, d3 = t * (t * 3);
    return ((d0 * m_P0->Position() + d1 * m_P1->Position()) + d2 * m_P2->Position()) + d3 * FinalPoint();
}

Vector3 BezierCurveC::Get2ndDerivative() const {
    if (!IsOnCurve())
        return {};
    const float t = GetNormalizedTime();
    return (t * 6) * (FinalPoint() - m_P2->Position()) - ((1 - t) * 6) * (m_P1->Position() - m_P0->Position());
}
