#pragma once

#include "engine/physics/Collider2D.h"

#include <array>

// A rectangle that follows its object's position, rotation and scale.
class BoxCollider2D : public Collider2D {
public:
    Vector2 Size() const { return m_Size; }  // width and height, in the object's space
    void SetSize(Vector2 size) { m_Size = size; }

    bool Contains(Vector2 point) const override;
    std::optional<float> Meet(Vector2 from, Vector2 to) const override;

private:
    static const Class<BoxCollider2D> s_Class;

    std::array<Vector2, 4> WorldCorners() const;

    Vector2 m_Size{1, 1};
};
