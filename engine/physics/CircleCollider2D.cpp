/*
 * Tests points and lines against a circle whose centre and radius are taken from the object's
 * transform at each call.
 */
#include "engine/physics/CircleCollider2D.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>

Vector2 CircleCollider2D::WorldCenter() const { return Vector2(GetTransform().TransformPoint(Offset())); }

float CircleCollider2D::WorldRadius() const {
    const Vector3 scale = GetTransform().WorldScale();
    return m_Radius * std::max(std::fabs(scale.x), std::fabs(scale.y));
}

bool CircleCollider2D::Contains(Vector2 point) const { return Distance(point, WorldCenter()) <= WorldRadius(); }

std::optional<float> CircleCollider2D::Meet(Vector2 from, Vector2 to) const {
    if (Contains(from))
        return 0;
    const Vector2 way = to - from, toCenter = WorldCenter() - from;
    // The closest point to the centre lies toNearest along the line. From (-2, 0) to (2, 0) with
    // radius 0.5 round the origin, that is 2, spare is 0.25 and share is (2 - 0.5) / 4 = 0.375.
    const float length = way.Length(), toNearest = Dot(toCenter, way) / length;
    const float radius = WorldRadius(), spare = radius * radius - (way / length * toNearest - toCenter).SquaredLength();
    // If the line misses the circle, spare is negative and its root NaN, which fails both
    // comparisons. A line without length ends the same way.
    const float share = (toNearest - std::sqrt(spare)) / length;
    return share >= 0 && share <= 1 ? std::optional(share) : std::nullopt;
}

const Class<CircleCollider2D> CircleCollider2D::s_Class("CircleCollider2D", [](Builder<CircleCollider2D>& c) {
    c.Base<Collider2D>();
    c.Field("Radius", &CircleCollider2D::m_Radius, &CircleCollider2D::SetRadius);
});
