#pragma once

#include "engine/physics/Collider.h"

// An upright pillar with round ends, which are part of its height. One lower than wide is a sphere.
class CapsuleCollider : public Collider {
public:
    const Vector3& Center() const { return m_Center; }
    void SetCenter(const Vector3& center);
    float Radius() const { return m_Radius; }
    void SetRadius(float radius);
    float Height() const { return m_Height; }
    void SetHeight(float height);

private:
    static const Class<CapsuleCollider> s_Class;

    ColliderShape ShapeAt(const Vector3& worldScale) const override;

    Vector3 m_Center;
    float m_Radius = 0.5f, m_Height = 2;
};
