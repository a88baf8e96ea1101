#pragma once

#include "engine/math/Ray.h"
#include "engine/math/Vector.h"

#include <optional>

struct Matrix;

// A box along the axes, by its centre and half its size.
struct Bounds {
    Vector3 Center;
    Vector3 Extents;

    static constexpr Bounds FromCorners(const Vector3& low, const Vector3& high) { return {(low + high) * 0.5f, (high - low) * 0.5f}; }

    constexpr Vector3 Min() const { return Center - Extents; }
    constexpr Vector3 Max() const { return Center + Extents; }
    constexpr Vector3 Size() const { return Extents * 2; }

    bool Contains(const Vector3& point) const;
    bool Intersects(const Bounds& other) const;
    // How far along the ray it enters the box: 0 from inside, nothing when it misses the box.
    std::optional<float> Hit(const Ray& ray) const;

    // Grows the box just enough to hold the point or the other box as well.
    void Include(const Vector3& point);
    void Include(const Bounds& other);

    // The smallest box around this one once the matrix has moved it.
    Bounds Transformed(const Matrix& matrix) const;
};
