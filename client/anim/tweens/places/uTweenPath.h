#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/math/Vector.h"

#include <optional>
#include <vector>

class Transform;

// Moves something along a smooth curve through any number of points, from the first to the last. It takes as long from each
// point to the next. Easings don't carry it beyond the ends.
class uTweenPath : public uTweener {
public:
    Ref<Transform> target;      // none at the start: its own
    std::vector<Vector3> path;  // at least two points, looked at when it starts. A curve that ends where it began closes smoothly
    bool isWorld = false;       // points of the world, not of the target's parent

    // What CRSpline needs of a curve through these points: the same, and one more at each end. Nothing for less than two.
    static std::vector<Vector3> BuildCRSplinePath(const std::vector<Vector3>& points);
    // Where such a curve is at this part of its way, also beyond its ends; missing for less than four points.
    static std::optional<Vector3> CRSpline(float t, const std::vector<Vector3>& controlPoints);
    // The same on its own curve, which is there from the start on.
    std::optional<Vector3> GetCRSPoint(float t) const { return CRSpline(t, splinePoints); }

    // Where on its way it is, from 0 to 1.
    float Value() const { return m_Value; }
    void SetValue(float t);

    void OnDrawGizmos() const;  // for scene editors

    void OnStarted() override;

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenPath> s_Class;

    std::vector<Vector3> splinePoints;
    float m_Value = 0;
};
