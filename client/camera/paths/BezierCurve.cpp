/*
 * Turns a list of points with optional handles into a path that can be asked for a place and a
 * direction of view. A request by part of the length goes through GetPointAt, which measures the
 * segments with ApproximateLength and hands the fitting one to the static GetPoint. That picks a
 * line, a quadratic or a cubic curve by the handles that are set. Adding, removing or closing
 * marks the cached length as outdated, and the next Length call sums it up again. The marks for
 * editors are drawn with the same GetPoint, so they show the path that callers get.
 */
#include "client/camera/paths/BezierCurve.h"

#include "client/camera/paths/BezierPoint.h"
#include "engine/base/Text.h"
#include "engine/device/Screen.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int MostPieces = 1000;  // more wouldn't be more exact, because of rounding errors

}  // namespace

// --- Its points ---

BezierPoint* BezierCurve::Item(int index) const {
    return index >= 0 && index < PointCount() ? points[static_cast<std::size_t>(index)].Get() : nullptr;
}

int BezierCurve::GetPointIndex(const BezierPoint* point) const {
    const auto found = std::ranges::find(points, point, &Ref<BezierPoint>::Get);
    return found == points.end() ? -1 : static_cast<int>(found - points.begin());
}

BezierPoint* BezierCurve::AddPointAt(const Vector3& position, bool local) {
    // The number is the count before the new point is added, padded to two digits: the first point
    // becomes "Point_00", the eleventh "Point_10". After a removal, a name can occur twice.
    SceneObject* const object = SceneObject::Create((PointCount() < 10 ? "Point_0" : "Point_") + ToText(PointCount()));
    object->SetParent(&GetSceneObject(), false);
    if (local)
        object->GetTransform().SetLocalPosition(position);
    else
        object->GetTransform().SetPosition(position);
    auto* const point = object->AddComponent<BezierPoint>();
    // This also lists the point, by way of AddPoint; a further AddPoint here would list it twice.
    point->SetCurve(*this);
    return point;
}

// Changes the list but not the point's own reference to its curve. SetCurve of BezierPoint keeps
// both in step, and calls this.
void BezierCurve::AddPoint(BezierPoint* point) {
    points.emplace_back(point);
    SetDirty();
}

void BezierCurve::RemovePoint(const BezierPoint* point) {
    if (const int index = GetPointIndex(point); index >= 0)
        points.erase(points.begin() + index);
    SetDirty();
}

void BezierCurve::ClearPoint() {
    for (const Ref<BezierPoint>& point : points)
        if (point)
            Destroy(&point->GetSceneObject());
    points.clear();
}

// `local` concerns the position alone; the handles are offsets in the point's own space either
// way. On a Connected point, handle2 is set last and decides both: with (0, 2, 0) and (0, 0, 5),
// handle1 ends as (0, 0, -5).
void BezierCurve::ModifyPoint(int index, const Vector3& position, const Vector3& handle1, const Vector3& handle2, bool local) {
    BezierPoint* const point = Item(index);
    if (!point)
        return;
    if (local)
        point->SetLocalPosition(position);
    else
        point->SetPosition(position);
    point->SetHandle1(handle1);
    point->SetHandle2(handle2);
}

void BezierCurve::SetClosed(bool closed) {
    if (closed == _close)
        return;
    _close = closed;
    SetDirty();
}

// --- The way through them ---

int BezierCurve::SegmentCount() const { return std::max(_close ? PointCount() : PointCount() - 1, 0); }

float BezierCurve::Length() {
    if (dirty) {
        _length = 0;
        // An open curve of four points has three segments, a closed one four. Without points there
        // are none, so EndOf isn't asked to divide by a count of 0.
        for (int i = 0; i < SegmentCount(); ++i)
            _length += ApproximateLength(Item(i), EndOf(i), resolution);
        dirty = false;
    }
    return _length;
}

// Finds the segment in which t falls, and rescales the rest to it. With segments 30 and 10 long, t
// = 0.9 passes the first share of 0.75 and gives (0.9 - 0.75) / 0.25 = 0.6 in the second. There it
// is the curve's parameter, so equal steps of t needn't cover equal distances.
BezierCurve::View BezierCurve::GetPointAt(float t) {
    const auto at = [](const BezierPoint* point) { return point ? View{point->Position(), point->Direction()} : View(); };
    if (t >= 1)
        return at(LastPt());
    // A length of 0 has to end here, since the shares below are divided by it.
    if (t <= 0 || Length() <= 0)
        return at(Item(0));
    float passed = 0;
    for (int i = 0; i < SegmentCount(); ++i) {
        const float share = ApproximateLength(Item(i), EndOf(i), resolution) / Length();
        const bool isClosing = i == PointCount() - 1;  // from the last point back to the first: takes all that is left
        // Two points at the same place can make a segment without length; skipping it avoids a
        // division by zero.
        if (share > 0 && (t < passed + share || isClosing))
            return GetPoint(Item(i), EndOf(i), (t - passed) / share);
        passed += share;
    }
    return at(LastPt());
}

static bool IsMissing(const BezierPoint* p1, const BezierPoint* p2) {
    if (!p1)
        Log::Error("p1 == null");
    if (!p2)
        Log::Error("p2 == null");
    return !p1 || !p2;
}

// A handle of zero counts as not set: two handles give a cubic curve, one a quadratic, none a
// straight line. If one end is missing, the view at the other is returned, whatever t is.
BezierCurve::View BezierCurve::GetPoint(const BezierPoint* p1, const BezierPoint* p2, float t) {
    if (IsMissing(p1, p2)) {
        const BezierPoint* const present = p1 ? p1 : p2;
        return present ? View{present->Position(), present->Direction()} : View();
    }
    const Vector3 start = p1->Position(), end = p2->Position(), direction = Lerp(p1->Direction(), p2->Direction(), t);
    const bool isPulledAway = p1->Handle2() != Vector3::Zero, isPulledHere = p2->Handle1() != Vector3::Zero;
    if (isPulledAway && isPulledHere)
        return {GetCubicCurvePoint(start, p1->GlobalHandle2(), p2->GlobalHandle1(), end, t), direction};
    if (isPulledAway || isPulledHere)
        return {GetQuadraticCurvePoint(start, isPulledAway ? p1->GlobalHandle2() : p2->GlobalHandle1(), end, t), direction};
    return {GetLinearPoint(start, end, t), direction};
}

float BezierCurve::ApproximateLength(const BezierPoint* p1, const BezierPoint* p2, int resolution) {
    if (IsMissing(p1, p2))
        return 0;
    // At least one piece keeps the division below valid. Straight pieces cut the bends, so a
    // curved segment comes out a little short.
    const int pieces = std::clamp(resolution, 1, MostPieces);
    Vector3 previous = p1->Position();
    float sum = 0;
    for (int i = 1; i <= pieces; ++i) {
        const Vector3 next = GetPoint(p1, p2, static_cast<float>(i) / static_cast<float>(pieces)).Position;
        sum += Distance(previous, next);
        previous = next;
    }
    return sum;
}

// --- Curves of plain places ---

Vector3 BezierCurve::GetQuadraticCurvePoint(const Vector3& start, const Vector3& control, const Vector3& end, float t) {
    t = Math::Clamp01(t);
    const float u = 1 - t;
    return u * u * start + 2 * u * t * control + t * t * end;
}

// At t = 0.5, the weights of the four places are 1/8, 3/8, 3/8 and 1/8.
Vector3 BezierCurve::GetCubicCurvePoint(const Vector3& start, const Vector3& control1, const Vector3& control2, const Vector3& end,
                                        float t) {
    t = Math::Clamp01(t);
    const float u = 1 - t;
    return u * u * u * start + 3 * u * u * t * control1 + 3 * u * t * t * control2 + t * t * t * end;
}

// Interpolates between neighbours, again and again, until one place is left (de Casteljau's algorithm).
Vector3 BezierCurve::GetPoint(float t, const std::vector<Vector3>& controls) {
    // A copy, because each round overwrites it in place, from the front: place i still needs the
    // old value of i + 1.
    std::vector<Vector3> places = controls;
    for (; places.size() > 1; places.pop_back())
        for (std::size_t i = 0; i + 1 < places.size(); ++i)
            places[i] = Lerp(places[i], places[i + 1], t);
    return places.empty() ? Vector3() : places.front();
}

// Passes through start at t = 0 and through end at t = 1. The outer places shape the slopes there:
// (end - before) / 2 and (after - start) / 2.
Vector3 BezierCurve::GetCatmullRomCurvePoint(const Vector3& before, const Vector3& start, const Vector3& end, const Vector3& after,
                                             float t) {
    return 0.5f * (2 * start + (end - before) * t + (2 * before - 5 * start + 4 * end - after) * (t * t) +
                   (3 * start - before - 3 * end + after) * (t * t * t));
}

// --- Marks for scene editors ---

void BezierCurve::DrawSplineFrustrum() const {
    if (PointCount() < 2)
        return;
    for (int i = 0; i < SegmentCount(); ++i)
        DrawCurve(Item(i), EndOf(i), resolution, drawColor);
    for (const Ref<BezierPoint>& point : points) {
        if (!point)
            continue;
        EditorOverlay::DrawSphere(point->Position(), SplinePointSize * FrustrumSizeSlider * 10);
        if (EnableFieldOfViewFlag)
            DrawFrustrum(*point);
    }
}

void BezierCurve::DrawCurve(const BezierPoint* p1, const BezierPoint* p2, int resolution, const Color& color) {
    if (!p1 || !p2)
        return;
    // Needs no lower limit: at 0 or less, the loop doesn't run and nothing is drawn.
    const int pieces = std::min(resolution, MostPieces);
    Vector3 previous = p1->Position();
    for (int i = 1; i <= pieces; ++i) {
        const Vector3 next = GetPoint(p1, p2, static_cast<float>(i) / static_cast<float>(pieces)).Position;
        EditorOverlay::DrawLine(previous, next, color);
        previous = next;
    }
}

void BezierCurve::DrawFrustrum(const BezierPoint& point) const {
    constexpr float HalfAngle = 25 * Math::DegreesToRadians;
    const Color glass{1, 1, 0, 0.5f}, red{1, 0, 0, 1};
    // The sides open 25 degrees to the left and right. With the default sizes, depth is 0.3 * 0.5
    // * 10 = 1.5.
    const float depth = FrustrumSize * FrustrumSizeSlider * 10, x = depth * std::sin(HalfAngle);
    const float y = x * static_cast<float>(Screen::Height()) / static_cast<float>(Screen::Width()), z = depth * std::cos(HalfAngle);
    const Quaternion rotation = Quaternion::Euler(point.Direction());
    const Vector3 eye = point.Position();
    // In order around the rectangle, so that joining neighbours draws its outline without
    // diagonals.
    const std::array corners{eye + rotation * Vector3(-x, y, z), eye + rotation * Vector3(x, y, z), eye + rotation * Vector3(x, -y, z),
                             eye + rotation * Vector3(-x, -y, z)};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        EditorOverlay::DrawLine(eye, corners[i], glass);
        EditorOverlay::DrawLine(corners[i], corners[(i + 1) % corners.size()], glass);
    }
    // Marks one corner, so that a roll of the view can be seen.
    EditorOverlay::DrawSphere(corners[0], CornerSize * FrustrumSizeSlider * 10, red);
}

// The cached length isn't saved; a loaded curve starts dirty and measures itself when first asked.
const Class<BezierCurve> BezierCurve::s_Class("BezierCurve", [](Builder<BezierCurve>& c) {
    c.Base<Behaviour>();
    c.Saved("resolution", &BezierCurve::resolution);
    c.Saved("drawColor", &BezierCurve::drawColor);
    c.Saved("_close", &BezierCurve::_close);  // the last point leads to the first
    c.Saved("points", &BezierCurve::points);  // in the order in which the curve passes them
    c.Saved("EnableFieldOfViewFlag", &BezierCurve::EnableFieldOfViewFlag);
    c.Saved("FrustrumSizeSlider", &BezierCurve::FrustrumSizeSlider);
});
