#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <vector>

class BezierPoint;

// A path through points, on which a HeadLookCamera or an AdventureMapCtrl moves the camera. Each point is a child of the curve's object,
// and moves along with it:
//
//     Object "Way" {
//         BezierCurve {points = {"Gate", "Tower"}},
//         Object "Gate" {BezierPoint {_curve = "Way", _handle2 = {0, 0, 5}}},
//         Object "Tower" {LocalPosition = {10, 4, 0}, BezierPoint {_curve = "Way", _handle1 = {0, 2, 0}, _direction = {30, 90, 0}}},
//     },
class BezierCurve final : public Behaviour {
public:
    // A position in the world, and the direction of view there: angles in degrees. Between two points, each angle is interpolated by
    // itself: so from 350 to 10, the view turns all the way back.
    struct View {
        Vector3 Position, Direction;
    };

    int resolution = 30;                // straight pieces between two points, for lengths and marks. More than 1000 count as 1000
    Color drawColor = Color::White;     // of the curve in scene editors
    bool EnableFieldOfViewFlag = true;  // shows the direction of view at each point in scene editors
    float FrustrumSizeSlider = 0.5f;    // how large the marks in scene editors are
    static inline float SplinePointSize = 0.021f, FrustrumSize = 0.3f, CornerSize = 0.01f;

    // The length is cached until SetDirty is called. A point that was moved does that in its next frame.
    bool IsDirty() const { return dirty; }
    void SetDirty() { dirty = true; }
    float Length();
    // Closed: the last point leads to the first.
    bool IsClosed() const { return _close; }
    void SetClosed(bool closed);

    int PointCount() const { return static_cast<int>(points.size()); }
    BezierPoint* Item(int index) const;  // null when there is no such point
    BezierPoint* LastPt() const { return Item(PointCount() - 1); }
    int GetPointIndex(const BezierPoint* point) const;  // -1: it isn't on this curve
    std::vector<Ref<BezierPoint>> GetPoints() const { return points; }

    BezierPoint* AddPointAt(const Vector3& position, bool local);  // creates a point at the end of the curve
    void AddPoint(BezierPoint* point);
    void RemovePoint(const BezierPoint* point);
    void ClearPoint();  // also destroys their objects
    void ModifyPoint(int index, const Vector3& position, const Vector3& handle1, const Vector3& handle2, bool local);

    // Returns the view at a part of the whole length, from 0 to 1. On a closed curve, too, 1 is the last point, not the first.
    View GetPointAt(float t);

    // Returns the view between two points. Here, t is the parameter of their curve, not a part of its length.
    static View GetPoint(const BezierPoint* p1, const BezierPoint* p2, float t);
    static float ApproximateLength(const BezierPoint* p1, const BezierPoint* p2, int resolution);

    // Return points on curves that plain positions define, without any BezierPoint. All but GetLinearPoint and
    // GetCatmullRomCurvePoint limit t to 0 to 1.
    static Vector3 GetLinearPoint(const Vector3& start, const Vector3& end, float t) { return LerpUnclamped(start, end, t); }
    static Vector3 GetQuadraticCurvePoint(const Vector3& start, const Vector3& control, const Vector3& end, float t);
    static Vector3 GetCubicCurvePoint(const Vector3& start, const Vector3& control1, const Vector3& control2, const Vector3& end, float t);
    static Vector3 GetPoint(float t, const std::vector<Vector3>& controls);
    static Vector3 GetCatmullRomCurvePoint(const Vector3& before, const Vector3& start, const Vector3& end, const Vector3& after, float t);

    // Draw marks for scene editors, for one frame. The game never calls these functions.
    void DrawSplineFrustrum() const;
    static void DrawCurve(const BezierPoint* p1, const BezierPoint* p2, int resolution, const Color& color);

private:
    static const Class<BezierCurve> s_Class;

    int SegmentCount() const;
    const BezierPoint* EndOf(int segment) const { return Item((segment + 1) % PointCount()); }
    void DrawFrustrum(const BezierPoint& point) const;

    bool dirty = true;
    bool _close = false;
    float _length = 0;
    std::vector<Ref<BezierPoint>> points;
};
