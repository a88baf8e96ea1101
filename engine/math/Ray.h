#pragma once

#include "engine/math/Vector.h"

// Starts at a point and goes on for ever.
struct Ray {
    Vector3 Origin;
    Vector3 Direction;  // of length 1

    Ray() = default;
    Ray(const Vector3& origin, const Vector3& direction) : Origin(origin), Direction(direction.Normalized()) {}

    constexpr Vector3 At(float distance) const { return Origin + Direction * distance; }
};
