#include "engine/physics/CapsuleCollider.h"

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
    const float radius = m_Radius * std::max(std::fabs(worldScale.x), std::fabs(worldScale.z));
    return {.What = ColliderShape::Kind::Capsule,
            .Center = m_Center,
            .Radius = radius,
            .HalfLine = std::fabs(m_Height * worldScale.y) * 0.5f - radius};
}

const Class<CapsuleCollider> CapsuleCollider::s_Class("CapsuleCollider", [](Builder<CapsuleCollider>& c) {
    c.Base<Collider>();
    c.Saved("Center", &CapsuleCollider::m_Center);
    c.Saved("Radius", &CapsuleCollider::m_Radius);
    c.Saved("Height", &CapsuleCollider::m_Height);
    c.Property("center", &CapsuleCollider::Center, &CapsuleCollider::SetCenter);
    c.Property("radius", &CapsuleCollider::Radius, &CapsuleCollider::SetRadius);
    c.Property("height", &CapsuleCollider::Height, &CapsuleCollider::SetHeight);
});
