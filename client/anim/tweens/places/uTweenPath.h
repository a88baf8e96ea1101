#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/math/Vector.h"

#include <optional>
#include <vector>

class Transform;

// Moves an object along a smooth curve through any number of points, from the first to the last. Without an easing, each piece between
// two points takes the same time. Easings don't carry the object beyond the ends.
class uTweenPath : public uTweener {
public:
    Ref<Transform> target;      // what it moves; nothing: its own object
    std::vector<Vector3> path;  // at least two points, only read at the first start. A curve that ends where it began closes smoothly
    bool isWorld = false;       // points of the world, not of the target's parent

    // Returns the control points with which CRSpline makes a curve through these points: the same, and one more at each end. An empty
    // list for less than two points.
    static std::vector<Vector3> BuildCRSplinePath(const std::vector<Vector3>& points);
    // Returns the point at this part of a curve, from 0 to 1 and also beyond. BuildCRSplinePath makes the control points. Returns
    // nothing for less than four of them.
    static std::optional<Vector3> CRSpline(float t, const std::vector<Vector3>& controlPoints);
    // Returns the point at this part of the tween's own curve. Nothing before the tween has started, or when its path has less than
    // two points.
    std::optional<Vector3> GetCRSPoint(float t) const { return CRSpline(t, splinePoints); }

    // The target's place on the curve: 0 is the start, 1 the end. Setting it moves the target there.
    float Value() const { return m_Value; }
    void SetValue(float t);

    void OnDrawGizmos() const;  // marks the path's points for scene editors; the game doesn't show these marks

    void OnStarted() override;

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenPath> s_Class;

    std::vector<Vector3> splinePoints;
    float m_Value = 0;
};
