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
    Ref<Transform> target;      // what is moved; unless set, the tween's own object
    std::vector<Vector3> path;  // three or four points; of more than four, only the first three count
    bool isWorld = false;       // whether the points are in world space; otherwise, in that of the target's parent
    bool isUIRT = false;        // moves the tween's own rectangle, not the target: the points are its anchored positions

    // Call SetPath afterwards. With a duration of 0, the object isn't moved to the end of that path.
    static uTweenBezier* Begin(SceneObject& object, bool isUIRT, float duration = 1, float delay = 0);

    // With isUIRT, the points are anchored positions in pixels of the screen, and the rectangle goes to the first one at once.
    void SetPath(const Vector3& p0, const Vector3& p1, const Vector3& p2) { SetPath({p0, p1, p2}); }
    void SetPath(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3) { SetPath({p0, p1, p2, p3}); }

    // The point at t of the given curve or, without points, of the path: 0 is the start and 1 the end, and the curve goes on beyond
    // both. Nothing if the path has less than three points.
    std::optional<Vector3> GetBezierPoint(float t) const;
    static Vector3 GetBezierPoint(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2);
    static Vector3 GetBezierPoint(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3);

    // The place on the curve: 0 is the start, 1 the end. Setting it moves the target there or, with isUIRT, the tween's own rectangle.
    float Value() const { return m_Value; }
    void SetValue(float t);

    RectTransform* CachedRectTransform() const;  // the RectTransform of the tween's object
    void DrawPath() const;                       // marks the points of the path for scene editors; the game doesn't show these marks

    void OnStarted() override;

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenBezier> s_Class;

    void SetPath(std::vector<Vector3> points);

    float m_Value = 0;
};
