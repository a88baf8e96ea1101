#pragma once

#include "client/demos/splines/SplineVector.h"
#include "engine/script/Callback.h"

#include <deque>
#include <vector>

// Moves a point along a smooth curve through all control points but the first and the last. Those that it has passed are dropped, and
// more can be added while it is under way.
class CatmullRomSpline {
public:
    // At least four points, or it throws RangeError.
    explicit CatmullRomSpline(const std::vector<SplinePoint>& controlPoints, Callback<void()> onComplete = {});

    // After the end, it changes nothing any more.
    void AddVector(SplinePoint point);
    // Goes on by about speed * deltaTime, but not beyond the next control point, and returns the point there. At the end it runs
    // onComplete once, and stays there.
    Vector3 UpdateCurveAtSpeed(float deltaTime, float speed);
    bool DidReachEndOfCurve() const { return m_ReachedEndOfCurve; }

    // Both are twice the derivative by the parameter, which goes from 0 to 1 between two control points. Zero after the end.
    Vector3 GetTangentAtCurrentTime() const;
    Vector3 Get2ndDerivativeAtCurrentTime() const;
    Vector3 GetBinormal() const;
    Vector3 GetNormal() const;     // of length 1
    float GetCurvature() const;    // half of the geometric one

private:
    Vector3 UpdateCurve(float deltaTime);
    Vector3 At(std::size_t index) const { return m_ControlPoints[index]->Position(); }

    std::deque<SplinePoint> m_ControlPoints;  // the moving point is between the second and the third
    Callback<void()> m_OnComplete;
    float m_CurrentTime = 0;
    bool m_ReachedEndOfCurve = false;
};
