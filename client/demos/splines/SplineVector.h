#pragma once

#include "engine/math/Vector.h"

#include <memory>

// A control point of a curve. It may move: the curve asks for its position at each step.
class SplineVector {
public:
    virtual ~SplineVector() = default;
    virtual Vector3 Position() const = 0;
};

using SplinePoint = std::shared_ptr<const SplineVector>;

// A control point that stays where it is.
class MySplineVector final : public SplineVector {
public:
    explicit MySplineVector(const Vector3& point) : m_Point(point) {}
    Vector3 Position() const override { return m_Point; }

private:
    Vector3 m_Point;
};
