#pragma once

#include "engine/physics/Collider.h"

class BoxCollider : public Collider {
public:
    const Vector3& Center() const { return m_Center; }
    void SetCenter(const Vector3& center);
    const Vector3& Size() const { return m_Size; }
    void SetSize(const Vector3& size);

private:
    static const Class<BoxCollider> s_Class;

    ColliderShape ShapeAt(const Vector3& worldScale) const override;

    Vector3 m_Center;
    Vector3 m_Size{1, 1, 1};
};
