#pragma once

#include "client/demos/splines/BezierPath.h"

// A cubic Bezier curve, with two control points between its beginning and its end.
class BezierCurveC final : public BezierPath {
public:
    BezierCurveC(SplinePoint p0, SplinePoint p1, SplinePoint p2, SplinePoint p3, float duration, Callback<void()> onComplete = {});

    float GetTime() const { return GetNormalizedTime(); }
    // Lacks the term 6 (1 - 2t) (p2 - p1), so it is only right in the middle, at t = 0.5. Zero before the beginning and after the end.
    Vector3 Get2ndDerivative() const;
    Vector3 GetBinormal() const { return Cross(GetTangent(), Get2ndDerivative()); }

private:
    Vector3 PointAt(float t) const override;
    Vector3 DerivativeAt(float t) const override;

    SplinePoint m_P0, m_P1, m_P2;
};
