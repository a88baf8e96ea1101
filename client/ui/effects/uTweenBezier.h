#pragma once

#include "client/anim/tweens/uTweener.h"
#include "engine/math/Vector.h"

#include <optional>
#include <vector>

class RectTransform;
class Transform;

// Moves something along a curve of three or four points: it begins at the first, ends at the last and is drawn towards those
// between. Easings don't carry it beyond the ends.
class uTweenBezier : public uTweener {
public:
    Ref<Transform> target;      // none at the start: its own. Without one, nothing moves
    std::vector<Vector3> path;  // four points, else the first three
    bool isWorld = false;       // points of the world, not of the target's parent
    bool isUIRT = false;        // anchored positions of its own rectangle, which moves in place of the target

    // The path is given afterwards.
    static uTweenBezier* Begin(SceneObject& object, bool isUIRT, float duration = 1, float delay = 0);

    // For a rectangle, in pixels of the screen; it goes to the first point at once.
    void SetPath(const Vector3& p0, const Vector3& p1, const Vector3& p2) { SetPath({p0, p1, p2}); }
    void SetPath(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3) { SetPath({p0, p1, p2, p3}); }

    // Where a curve is at this part of its way, also beyond its ends: its own one, which may be missing, or that of the points.
    std::optional<Vector3> GetBezierPoint(float t) const;
    static Vector3 GetBezierPoint(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2);
    static Vector3 GetBezierPoint(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3);

    // Where on its way it is, from 0 to 1.
    float Value() const { return m_Value; }
    void SetValue(float t);

    RectTransform* CachedRectTransform() const;
    void DrawPath() const;  // for scene editors

    void OnStarted() override;

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenBezier> s_Class;

    void SetPath(std::vector<Vector3> points);

    float m_Value = 0;
};
