/*
 * Describes a box for the physics world; a setter stores its value first and then reports the
 * change.
 */
#include "engine/physics/BoxCollider.h"

#include "engine/object/Class.h"

void BoxCollider::SetCenter(const Vector3& center) {
    m_Center = center;
    ShapeChanged();
}

void BoxCollider::SetSize(const Vector3& size) {
    m_Size = size;
    ShapeChanged();
}

// The centre stays unscaled. A size of (2, 1, 1) at scale (3, 1, 1) gives half sizes of (3, 0.5,
// 0.5).
ColliderShape BoxCollider::ShapeAt(const Vector3& worldScale) const {
    return {.What = ColliderShape::Kind::Box, .Center = m_Center, .HalfSize = Scale(m_Size, worldScale) * 0.5f};
}

const Class<BoxCollider> BoxCollider::s_Class("BoxCollider", [](Builder<BoxCollider>& c) {
    c.Base<Collider>();
    c.Field("Center", &BoxCollider::m_Center, &BoxCollider::SetCenter);
    c.Field("Size", &BoxCollider::m_Size, &BoxCollider::SetSize);
});
