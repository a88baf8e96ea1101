/*
 * Holds a sphere's centre and radius, reports each change of them through ShapeChanged, and builds
 * the shape for a given scale on request.
 */
#include "engine/physics/SphereCollider.h"

#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>

void SphereCollider::SetCenter(const Vector3& center) {
    m_Center = center;
    ShapeChanged();
}

void SphereCollider::SetRadius(float radius) {
    m_Radius = radius;
    ShapeChanged();
}

ColliderShape SphereCollider::ShapeAt(const Vector3& worldScale) const {
    // Mirrored axes count by their size: a scale of (1, -3, 2) and a radius of 0.5 give 1.5. The
    // centre is passed on unscaled.
    const float largest = std::max({std::fabs(worldScale.x), std::fabs(worldScale.y), std::fabs(worldScale.z)});
    return {.What = ColliderShape::Kind::Sphere, .Center = m_Center, .Radius = m_Radius * largest};
}

const Class<SphereCollider> SphereCollider::s_Class("SphereCollider", [](Builder<SphereCollider>& c) {
    c.Base<Collider>();
    c.Field("Center", &SphereCollider::m_Center, &SphereCollider::SetCenter);
    c.Field("Radius", &SphereCollider::m_Radius, &SphereCollider::SetRadius);
});
