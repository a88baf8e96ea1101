#pragma once

#include "client/demos/splines/BezierPath.h"

// A quadratic one: a single point between beginning and end pulls it to itself.
class BezierCurveQ final : public BezierPath {
public:
    BezierCurveQ(SplinePoint p0, SplinePoint p1, SplinePoint p2, float duration, Callback<void()> onComplete = {});

private:
    Vector3 PointAt(float t) const override;
    Vector3 DerivativeAt(float t) const override;

    SplinePoint m_P0, m_P1;
};
