#pragma once

#include "client/demos/splines/BezierPath.h"

// A cubic one: two points between beginning and end pull it to them.
class BezierCurveC final : public BezierPath {
public:
    BezierCurveC(SplinePoint p0, SplinePoint p1, SplinePoint p2, SplinePoint p3, float duration, Callback<void()> onComplete = {});

    float GetTime() const { return GetNormalizedTime(); }
    // Without the part that the middle of the curve has in it; right at half time. Zero before the beginning and after the end.
    Vector3 Get2ndDerivative() const;
    Vector3 GetBinormal() const { return Cross(GetTangent(), Get2ndDerivative()); }

private:
    Vector3 PointAt(float t) const override;
    Vector3 DerivativeAt(float t) const override;

    SplinePoint m_P0, m_P1, m_P2;
};
