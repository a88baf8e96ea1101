#pragma once

#include "client/demos/splines/SplineVector.h"
#include "engine/script/Callback.h"

// Moves a point along one Bezier curve, from its first point to its last, in a given time. Base of the cubic and the quadratic curve.
class BezierPath {
public:
    // Goes on by so many seconds, and returns the point there. Beyond the end, each call runs onComplete and returns the last point.
    Vector3 UpdateBezierPath(float deltaTime);
    // Like UpdateBezierPath, but goes on by a distance of about speed * deltaTime, whatever the path's duration.
    Vector3 UpdateBezierPathAtSpeed(float deltaTime, float speed);
    // 0 at the beginning, 1 at the end; below 0 and above 1 outside the curve.
    float GetNormalizedTime() const { return m_ElapsedTime / m_Duration; }
    Vector3 GetTangent() const;  // of length 1; zero before the beginning and after the end
    void ResetFinalPoint(SplinePoint point) { m_FinalPoint = std::move(point); }

protected:
    BezierPath(SplinePoint finalPoint, float duration, Callback<void()> onComplete);
    ~BezierPath() = default;

    virtual Vector3 PointAt(float t) const = 0;
    virtual Vector3 DerivativeAt(float t) const = 0;
    bool IsOnCurve() const { return m_ElapsedTime >= 0 && m_ElapsedTime <= m_Duration; }
    Vector3 FinalPoint() const { return m_FinalPoint->Position(); }

private:
    float GetParametricSpeed() const { return IsOnCurve() ? DerivativeAt(GetNormalizedTime()).Length() : 1; }

    SplinePoint m_FinalPoint;
    float m_ElapsedTime = 0, m_Duration;
    Callback<void()> m_OnComplete;
};
