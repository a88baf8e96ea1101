#pragma once

#include "engine/physics/Collider.h"

// A box that turns with its object, and has the object's scale.
class BoxCollider : public Collider {
public:
    const Vector3& Center() const { return m_Center; }  // in the object's space
    void SetCenter(const Vector3& center);
    const Vector3& Size() const { return m_Size; }  // the lengths of the edges, in the object's space
    void SetSize(const Vector3& size);

private:
    static const Class<BoxCollider> s_Class;

    ColliderShape ShapeAt(const Vector3& worldScale) const override;

    Vector3 m_Center;
    Vector3 m_Size{1, 1, 1};
};
