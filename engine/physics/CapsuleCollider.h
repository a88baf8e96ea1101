#pragma once

#include "engine/physics/Collider.h"

// A cylinder along the y axis of its object, with half a sphere at each end. The height includes these ends; if it is
// less than twice the radius, the collider is a sphere.
class CapsuleCollider : public Collider {
public:
    const Vector3& Center() const { return m_Center; }  // in the object's space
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
