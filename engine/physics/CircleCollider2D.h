#pragma once

#include "engine/physics/Collider2D.h"

// Grows with the larger axis of its object's scale, and so stays round.
class CircleCollider2D : public Collider2D {
public:
    float Radius() const { return m_Radius; }
    void SetRadius(float radius) { m_Radius = radius; }

    bool Contains(Vector2 point) const override;
    std::optional<float> Meet(Vector2 from, Vector2 to) const override;

private:
    static const Class<CircleCollider2D> s_Class;

    Vector2 WorldCenter() const;
    float WorldRadius() const;

    float m_Radius = 0.5f;
};
