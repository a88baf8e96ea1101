#pragma once

#include "client/demos/splines/SplineVector.h"
#include "engine/script/Callback.h"

#include <deque>
#include <vector>

// Moves a point along a smooth curve through all control points but the first and the last. Control points that are no
// longer needed are dropped, and more can be added while the point is under way.
class CatmullRomSpline {
public:
    // Throws RangeError for fewer than four control points, and for a null one.
    explicit CatmullRomSpline(const std::vector<SplinePoint>& controlPoints, Callback<void()> onComplete = {});

    // Adds a control point. Once the moving point has reached the end, it stays there nevertheless. Throws RangeError for null.
    void AddVector(SplinePoint point);
    // Goes on by about speed * deltaTime, but not beyond the next control point, and returns the point there. Calls
    // onComplete once, at the end, and returns the end from then on.
    Vector3 UpdateCurveAtSpeed(float deltaTime, float speed);
    bool DidReachEndOfCurve() const { return m_ReachedEndOfCurve; }

    // Twice the first and twice the second derivative by the curve's parameter, which goes from 0 to 1 between two
    // control points. Zero after the end, unless points were added since.
    Vector3 GetTangentAtCurrentTime() const;
    Vector3 Get2ndDerivativeAtCurrentTime() const;
    Vector3 GetBinormal() const;
    Vector3 GetNormal() const;     // of length 1 where the curve bends
    float GetCurvature() const;    // half of the geometric one

private:
    Vector3 UpdateCurve(float deltaTime);
    Vector3 At(std::size_t index) const { return m_ControlPoints[index]->Position(); }

    std::deque<SplinePoint> m_ControlPoints;  // the moving point is between the second and the third
    Callback<void()> m_OnComplete;
    float m_CurrentTime = 0;
    bool m_ReachedEndOfCurve = false;
};
