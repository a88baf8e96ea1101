#pragma once

#include "engine/physics/Collider.h"

// A sphere. Its radius grows with the largest axis of its object's scale, so that it stays round.
class SphereCollider : public Collider {
public:
    const Vector3& Center() const { return m_Center; }  // in the object's space
    void SetCenter(const Vector3& center);
    float Radius() const { return m_Radius; }
    void SetRadius(float radius);

private:
    static const Class<SphereCollider> s_Class;

    ColliderShape ShapeAt(const Vector3& worldScale) const override;

    Vector3 m_Center;
    float m_Radius = 0.5f;
};
