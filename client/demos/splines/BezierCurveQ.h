#pragma once

#include "client/demos/splines/BezierPath.h"

// A quadratic Bezier curve, with one control point between its beginning and its end.
class BezierCurveQ final : public BezierPath {
public:
    BezierCurveQ(SplinePoint p0, SplinePoint p1, SplinePoint p2, float duration, Callback<void()> onComplete = {});

private:
    Vector3 PointAt(float t) const override;
    Vector3 DerivativeAt(float t) const override;

    SplinePoint m_P0, m_P1;
};
