/*
 * Describes a capsule for the physics world, which is told of a change after the new value is
 * stored.
 */
#include "engine/physics/CapsuleCollider.h"

#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>

void CapsuleCollider::SetCenter(const Vector3& center) {
    m_Center = center;
    ShapeChanged();
}

void CapsuleCollider::SetRadius(float radius) {
    m_Radius = radius;
    ShapeChanged();
}

void CapsuleCollider::SetHeight(float height) {
    m_Height = height;
    ShapeChanged();
}

ColliderShape CapsuleCollider::ShapeAt(const Vector3& worldScale) const {
    // The larger of the two scales keeps the cross-section round, and fabs allows for mirrored
    // objects.
    const float radius = m_Radius * std::max(std::fabs(worldScale.x), std::fabs(worldScale.z));
    // Taking away the radius leaves the straight part: the defaults at scale 1 give 2 * 0.5 - 0.5
    // = 0.5. The result can be below 0; PhysicsWorld raises it to 0, which makes a sphere.
    return {.What = ColliderShape::Kind::Capsule,
            .Center = m_Center,
            .Radius = radius,
            .HalfLine = std::fabs(m_Height * worldScale.y) * 0.5f - radius};
}

const Class<CapsuleCollider> CapsuleCollider::s_Class("CapsuleCollider", [](Builder<CapsuleCollider>& c) {
    c.Base<Collider>();
    c.Field("Center", &CapsuleCollider::m_Center, &CapsuleCollider::SetCenter);
    c.Field("Radius", &CapsuleCollider::m_Radius, &CapsuleCollider::SetRadius);
    c.Field("Height", &CapsuleCollider::m_Height, &CapsuleCollider::SetHeight);
});
