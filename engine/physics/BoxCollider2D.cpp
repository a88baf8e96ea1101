/*
 * Tests points and lines against the border of a rectangle, given by its four corners in the
 * world. The corners are computed at each call from the object's transform, so a move needs no
 * notice.
 */
#include "engine/physics/BoxCollider2D.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cstddef>

namespace {

float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

}  // namespace

std::array<Vector2, 4> BoxCollider2D::WorldCorners() const {
    const Vector2 half = m_Size * 0.5f;
    // The order goes round the border, since both tests join each corner to the next one.
    std::array<Vector2, 4> corners{-half, Vector2{-half.x, half.y}, half, Vector2{half.x, -half.y}};
    for (Vector2& corner : corners)
        corner = Vector2(GetTransform().TransformPoint(corner + Offset()));
    return corners;
}

// The point is inside if a line from it to the far right crosses the border an odd number of times.
bool BoxCollider2D::Contains(Vector2 point) const {
    const std::array<Vector2, 4> corners = WorldCorners();
    bool isInside = false;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector2 a = corners[i], b = corners[(i + 1) % corners.size()];
        // The first condition holds only if the ends of the edge differ in y, so the division
        // can't be by zero. A corner level with the point counts as below it for both edges that
        // meet there.
        if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y))
            isInside = !isInside;
    }
    return isInside;
}

std::optional<float> BoxCollider2D::Meet(Vector2 from, Vector2 to) const {
    if (Contains(from))
        return 0;
    const std::array<Vector2, 4> corners = WorldCorners();
    std::optional<float> first;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector2 start = corners[i] - from, side = corners[(i + 1) % corners.size()] - corners[i], way = to - from;
        // Zero when the line and the edge are parallel; the condition below then drops both
        // quotients. From (-2, 0) to (2, 0), the left edge of a unit square gives a turn of 4 and
        // a share of 1.5 / 4 = 0.375.
        const float turn = Cross(way, side);
        const float share = Cross(start, side) / turn, alongSide = Cross(start, way) / turn;
        if (turn != 0 && share >= 0 && share <= 1 && alongSide >= 0 && alongSide <= 1 && (!first || share < *first))
            first = share;
    }
    return first;
}

const Class<BoxCollider2D> BoxCollider2D::s_Class("BoxCollider2D", [](Builder<BoxCollider2D>& c) {
    c.Base<Collider2D>();
    c.Field("Size", &BoxCollider2D::m_Size, &BoxCollider2D::SetSize);
});
