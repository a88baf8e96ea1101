/*
 * Derives a rectangle and a local position from anchors, pivot, size delta and anchored position,
 * and works back to the anchored position when the local position is set directly. Setters store
 * their values and end in UpdateRect, which reads the parent's stored rectangle, then passes a
 * changed rectangle on to the children and the listeners. m_DerivedPosition holds the last
 * position both sides agreed on, which keeps the two directions from undoing each other. Questions
 * about screen points go through SightThrough and Hit, which work in the rectangle's own space.
 */
#include "engine/ui/RectTransform.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/LayoutGroup.h"

#include <cstring>
#include <tuple>

RectTransform* RectTransform::Of(Transform* transform) {
    return transform && transform->GetClass().IsA(s_Class.Info()) ? static_cast<RectTransform*>(transform) : nullptr;
}

// May change the object: one with another kind of Transform gets a RectTransform added.
RectTransform& RectTransform::OfOrMake(SceneObject& object) {
    RectTransform* const rect = Of(&object.GetTransform());
    return rect ? *rect : *object.AddComponent<RectTransform>();
}

// --- The rectangle and the local position, computed from anchors, pivot, size and anchored position, and back ---

Rect RectTransform::ParentRect() const {
    const RectTransform* parent = Of(Parent());
    // Below a plain Transform the parent counts as an empty rectangle at the origin, so anchors
    // have no effect there.
    return parent ? parent->m_Rect : Rect{};
}

// The point between the anchors that the pivot picks, from which the anchored position is
// measured. With a parent from -100 to 100, anchors 0.5 and 1 and a pivot of 0.5, x is -100 + 200
// * 0.75 = 50.
Vector3 RectTransform::AnchorPoint(const Rect& parent) const {
    return {parent.x + parent.width * (m_AnchorMin.x + (m_AnchorMax.x - m_AnchorMin.x) * m_Pivot.x),
            parent.y + parent.height * (m_AnchorMin.y + (m_AnchorMax.y - m_AnchorMin.y) * m_Pivot.y)};
}

void RectTransform::UpdateRect() {
    const Rect parent = ParentRect();
    const Vector3 position = AnchorPoint(parent) + m_AnchoredPosition;
    if (!Exactly(position, m_DerivedPosition)) {
        // Noted before SetLocalPosition, so that OnPlacementChanged finds both equal and doesn't
        // recompute the anchored position from a rounded result.
        m_DerivedPosition = position;
        SetLocalPosition(position);
    }
    // The share of the parent between the anchors, plus the delta: parent 200, anchors 0.25 and
    // 0.75 and a delta of -20 give 80.
    const Vector2 size = Scale(parent.Size(), m_AnchorMax - m_AnchorMin) + m_SizeDelta;
    // The origin of the space is the pivot: size 100 with pivot 0.5 begins at -50. Subtracting
    // from 0 avoids a negative zero when the pivot is 0.
    const Rect rect{0 - m_Pivot.x * size.x, 0 - m_Pivot.y * size.y, size.x, size.y};
    // Compares the bytes, too: NaN isn't equal to itself, so a rectangle with NaN would count as changed at every call.
    if (rect == m_Rect || std::memcmp(&rect, &m_Rect, sizeof rect) == 0)
        return;
    // Must be stored before the children update, since they read it through ParentRect. Listeners
    // come last and so find the children already fitted to the new size.
    m_Rect = rect;
    UpdateChildren();
    // An index stays usable if a callback makes the vector grow; an iterator might not.
    for (std::size_t i = 0; i < m_Listeners.size(); ++i)
        m_Listeners[i]->OnRectChanged();
}

// Goes deeper only through children whose own rectangle changes. A child of fixed size may move,
// but its children keep their local values.
void RectTransform::UpdateChildren() {
    for (int i = 0; i < ChildCount(); ++i)
        if (RectTransform* child = Of(Child(i)))
            child->UpdateRect();
}

void RectTransform::OnPlacementChanged() {
    // A difference means that the position was set from outside UpdateRect, so the anchored
    // position is adapted to it. A mere rotation or scaling skips this.
    if (!Exactly(LocalPosition(), m_DerivedPosition)) {
        m_DerivedPosition = LocalPosition();
        m_AnchoredPosition = m_DerivedPosition - AnchorPoint(ParentRect());
    }
    CanvasTree::NoteMoved(*this);
}

void RectTransform::OnMovedInTree() {
    // Another parent can mean another rectangle to measure from, so the derived values are
    // refreshed before others are told.
    UpdateRect();
    CanvasTree::NoteTreeChange(*this);
    LayoutGroup::MarkAbove(*this);
}

void RectTransform::OnCameOrWent() {
    UpdateRect();
    LayoutGroup::MarkAbove(*this);
}

void RectTransform::OnReplaced() {
    // Takes the current local position as given and computes the matching anchored position, so
    // the object stays where it is when UpdateRect runs.
    m_DerivedPosition = LocalPosition();
    m_AnchoredPosition = m_DerivedPosition - AnchorPoint(ParentRect());
    // Called directly because UpdateRect doesn't reach the children when the rectangle comes out
    // unchanged, yet they may have been computed without a parent rectangle.
    UpdateChildren();
    OnMovedInTree();
}

// --- Stored values ---

void RectTransform::SetAnchorMin(Vector2 anchor) { SetAnchors(anchor, m_AnchorMax); }
void RectTransform::SetAnchorMax(Vector2 anchor) { SetAnchors(m_AnchorMin, anchor); }

// Stores both anchors before the one update, so no half-changed rectangle reaches children or
// listeners. The size delta stays: with a parent of 200 and a delta of 100, going from anchors 0,
// 0 to 0, 1 makes the size 300.
void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    m_AnchorMin = min;
    m_AnchorMax = max;
    UpdateRect();
}

// The anchored position stays, so the rectangle shifts: at size 100 and with both anchors in one
// point, going from pivot 0.5 to 0 moves it by 50.
void RectTransform::SetPivot(Vector2 pivot) {
    m_Pivot = pivot;
    UpdateRect();
}

void RectTransform::SetAnchoredPosition(Vector2 position) { SetAnchoredPosition3D({position.x, position.y, m_AnchoredPosition.z}); }

void RectTransform::SetAnchoredPosition3D(const Vector3& position) {
    m_AnchoredPosition = position;
    UpdateRect();
}

void RectTransform::SetSizeDelta(Vector2 size) {
    m_SizeDelta = size;
    UpdateRect();
}

// Distance of the lower left corner from the lower left anchor. Anchored position 10, delta 100
// and pivot 0.5 give -40, and OffsetMax gives 60.
Vector2 RectTransform::OffsetMin() const { return AnchoredPosition() - Scale(m_SizeDelta, m_Pivot); }

Vector2 RectTransform::OffsetMax() const { return AnchoredPosition() + Scale(m_SizeDelta, Vector2{1, 1} - m_Pivot); }

void RectTransform::SetOffsetMin(Vector2 offset) {
    const Vector2 moved = offset - OffsetMin();
    // Written without an update of its own; SetAnchoredPosition below applies both values
    // together. Moving the offset from -40 to -20 shrinks a delta of 100 to 80 and moves the
    // position from 10 to 20, so OffsetMax stays at 60.
    m_SizeDelta -= moved;
    SetAnchoredPosition(AnchoredPosition() + Scale(moved, Vector2{1, 1} - m_Pivot));
}

void RectTransform::SetOffsetMax(Vector2 offset) {
    const Vector2 moved = offset - OffsetMax();
    m_SizeDelta += moved;
    // The share of the pivot keeps the opposite edge, OffsetMin, in place.
    SetAnchoredPosition(AnchoredPosition() + Scale(moved, m_Pivot));
}

// Solves the size formula of UpdateRect for the delta: size 150 in a parent of 200 with anchors 0
// and 0.5 needs 50. The pivot point stays, so the rectangle grows or shrinks around it.
void RectTransform::SetSize(RectAxis axis, float size) {
    const Rect parent = ParentRect();
    Vector2 delta = m_SizeDelta;
    if (axis == RectAxis::Horizontal)
        delta.x = size - parent.width * (m_AnchorMax.x - m_AnchorMin.x);
    else
        delta.y = size - parent.height * (m_AnchorMax.y - m_AnchorMin.y);
    SetSizeDelta(delta);
}

void RectTransform::SetInsetAndSizeFromEdge(RectEdge edge, float inset, float size) {
    const bool isFar = edge == RectEdge::Right || edge == RectEdge::Top;
    const float anchor = isFar ? 1.0f : 0.0f;
    // Far edges measure inwards, hence the minus. Right with inset 10, size 100 and pivot 0.5
    // gives -60: the pivot lies 60 left of the parent's edge and the right side 10 left of it.
    const auto positionFor = [&](float pivot) { return isFar ? -inset - size * (1 - pivot) : inset + size * pivot; };
    if (edge == RectEdge::Left || edge == RectEdge::Right) {
        // Only the axis of the edge is touched, so one call for each axis can place a child
        // completely.
        m_AnchorMin.x = m_AnchorMax.x = anchor;
        m_SizeDelta.x = size;
        m_AnchoredPosition.x = positionFor(m_Pivot.x);
    } else {
        m_AnchorMin.y = m_AnchorMax.y = anchor;
        m_SizeDelta.y = size;
        m_AnchoredPosition.y = positionFor(m_Pivot.y);
    }
    UpdateRect();
}

// --- Questions ---

std::array<Vector3, 4> RectTransform::LocalCorners() const {
    // Clockwise from the lower left corner, as y points up.
    return {Vector3{m_Rect.x, m_Rect.y}, {m_Rect.x, m_Rect.Top()}, {m_Rect.Right(), m_Rect.Top()}, {m_Rect.Right(), m_Rect.y}};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    std::array<Vector3, 4> corners = LocalCorners();
    for (Vector3& corner : corners)
        corner = TransformPoint(corner);
    return corners;
}

Bounds RectTransform::BoundsIn(const Transform& space, const Transform& tree) {
    std::optional<Bounds> bounds;
    // Takes itself as a parameter because a lambda can't call itself by name. Nodes without a
    // rectangle add no corners, but their children are still visited.
    const auto include = [&](const auto& self, const Transform& node) -> void {
        if (const RectTransform* rect = Of(&node))
            for (const Vector3& corner : rect->WorldCorners()) {
                const Vector3 point = space.InverseTransformPoint(corner);
                if (bounds)
                    bounds->Include(point);
                else
                    bounds = Bounds{point, {}};
            }
        for (int i = 0; i < node.ChildCount(); ++i)
            if (const Transform& child = *node.Child(i); child.GetSceneObject().IsActive())
                self(self, child);
    };
    include(include, tree);
    return bounds.value_or(Bounds{});
}

RectTransform::Sight RectTransform::SightThrough(Vector2 screenPoint, const Camera* camera) {
    if (camera)
        return {camera->ScreenPointToRay(screenPoint), false};
    // Without a camera, screen and world coordinates are taken as the same. The line goes both
    // ways, so rectangles at negative z can be hit too.
    return {Ray({screenPoint.x, screenPoint.y, 0}, Vector3::Forward), true};
}

// Only the two axes that span the rectangle count, so a rectangle with a z scale of 0 can be hit too.
std::optional<Vector2> RectTransform::Hit(const Sight& sight) const {
    // Doubles keep the products below from losing digits or overflowing as floats might.
    struct Exact {
        double x, y, z;
        explicit Exact(const Vector3& v) : x(v.x), y(v.y), z(v.z) {}
        Exact(double x, double y, double z) : x(x), y(y), z(z) {}
    };
    const auto dot = [](const Exact& a, const Exact& b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    const auto cross = [](const Exact& a, const Exact& b) {
        return Exact{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };

    const Matrix& m = LocalToWorld();
    // The first two columns of the matrix are the rectangle's x and y axes in world space, scale
    // included; elements 12 to 14 are its origin.
    const Exact right(m.m[0], m.m[1], m.m[2]), up(m.m[4], m.m[5], m.m[6]);
    const Exact start(sight.Line.Origin - Vector3{m.m[12], m.m[13], m.m[14]}), along(sight.Line.Direction);
    const Exact normal = cross(right, up);
    const double area = dot(normal, normal), slope = dot(normal, along);
    // The first test fails when an axis has no length or both are parallel, the second when the
    // line runs almost along the plane. Written with a negation, both also turn away NaN.
    if (!(area > 0) || !(slope * slope > area * 1e-12))
        return {};
    const double distance = -dot(normal, start) / slope;
    // The plane lies behind the start of the ray, for example behind the camera.
    if (distance < 0 && !sight.GoesBothWays)
        return {};
    const Exact point{start.x + along.x * distance, start.y + along.y * distance, start.z + along.z * distance};
    // Splits the point into shares of the two axes, which also works when they are skewed. With
    // right (2, 0, 0) and up (0, 3, 0), area is 36, and the point (4, 3, 0) gives 12 * 6 / 36 = 2
    // and 6 * 6 / 36 = 1.
    return Vector2{static_cast<float>(dot(cross(point, up), normal) / area), static_cast<float>(dot(cross(right, point), normal) / area)};
}

std::optional<Vector2> RectTransform::ScreenToLocalPoint(Vector2 screenPoint, const Camera* camera) const {
    return Hit(SightThrough(screenPoint, camera));
}

std::optional<Vector3> RectTransform::ScreenToWorldPoint(Vector2 screenPoint, const Camera* camera) const {
    const auto local = ScreenToLocalPoint(screenPoint, camera);
    return local ? std::optional(TransformPoint(*local)) : std::nullopt;
}

bool RectTransform::ContainsScreenPoint(Vector2 screenPoint, const Camera* camera) const {
    const auto local = ScreenToLocalPoint(screenPoint, camera);
    // No hit counts as outside.
    return local && m_Rect.Contains(*local);
}

Vector2 RectTransform::WorldToScreenPoint(const Vector3& point, const Camera* camera) {
    // Without a camera, the point is already in screen coordinates and only loses its z.
    return static_cast<Vector2>(camera ? camera->WorldToScreenPoint(point) : point);
}

namespace {

// Scripts get two values: whether there is such a point, and the point.
std::tuple<bool, Vector2> LocalPointFor(RectTransform& rect, Vector2 screenPoint, const Camera* camera) {
    const auto point = rect.ScreenToLocalPoint(screenPoint, camera);
    return {point.has_value(), point.value_or(Vector2{})};
}
std::tuple<bool, Vector3> WorldPointFor(RectTransform& rect, Vector2 screenPoint, const Camera* camera) {
    const auto point = rect.ScreenToWorldPoint(screenPoint, camera);
    return {point.has_value(), point.value_or(Vector3{})};
}
std::vector<Vector3> CornersOf(RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    return {corners.begin(), corners.end()};
}

}  // namespace

const Class<RectTransform> RectTransform::s_Class("RectTransform", [](Builder<RectTransform>& c) {
    c.Base<Transform>();
    c.NotSaved("LocalPosition");  // follows from the values below
    c.Field("AnchorMin", &RectTransform::m_AnchorMin, &RectTransform::SetAnchorMin);
    c.Field("AnchorMax", &RectTransform::m_AnchorMax, &RectTransform::SetAnchorMax);
    c.Field("Pivot", &RectTransform::m_Pivot, &RectTransform::SetPivot);
    c.Field("AnchoredPosition", &RectTransform::m_AnchoredPosition, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition);
    c.Field("SizeDelta", &RectTransform::m_SizeDelta, &RectTransform::SetSizeDelta);
    // The rectangle and local position have to be derived again after reading, as neither is
    // saved.
    c.AfterRead<&RectTransform::UpdateRect>();
    c.Property("AnchoredPosition3D", &RectTransform::AnchoredPosition3D, &RectTransform::SetAnchoredPosition3D);
    c.Property("OffsetMin", &RectTransform::OffsetMin, &RectTransform::SetOffsetMin);
    c.Property("OffsetMax", &RectTransform::OffsetMax, &RectTransform::SetOffsetMax);
    c.Property("Rect", &RectTransform::GetRect);
    c.Function("SetSize", &RectTransform::SetSize);
    c.Function("SetInsetAndSizeFromEdge", &RectTransform::SetInsetAndSizeFromEdge);
    c.Function("WorldCorners", &CornersOf);
    // Whether the line of sight through a screen point meets the plane of the rectangle, and where, in the rectangle's own space.
    // Takes the camera that shows the canvas, or nothing for an overlay.
    c.Function("ScreenToLocalPoint", &LocalPointFor);
    c.Function("ScreenToWorldPoint", &WorldPointFor);
    c.Function("ContainsScreenPoint", &RectTransform::ContainsScreenPoint);
});
const Class<RectAxis> s_AxisClass("RectAxis");
const Class<RectEdge> s_EdgeClass("RectEdge");
