#pragma once

#include "engine/physics/Collider2D.h"

// A circle. Its radius grows with the larger of the object's scales along x and y, so that it stays round.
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
