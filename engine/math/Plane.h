#pragma once

#include "engine/math/Ray.h"
#include "engine/math/Vector.h"

#include <optional>

// All points p with Dot(Normal, p) + Distance = 0. The normal points to the positive side.
struct Plane {
    Vector3 Normal;
    float Distance = 0;

    Plane() = default;
    Plane(const Vector3& normal, const Vector3& point);
    // Seen from the positive side, the three points follow one another clockwise.
    Plane(const Vector3& a, const Vector3& b, const Vector3& c);

    constexpr float DistanceTo(const Vector3& point) const { return Dot(Normal, point) + Distance; }
    constexpr bool IsOnPositiveSide(const Vector3& point) const { return DistanceTo(point) > 0; }
    constexpr bool OnSameSide(const Vector3& a, const Vector3& b) const {
        const float da = DistanceTo(a), db = DistanceTo(b);
        return (da > 0 && db > 0) || (da <= 0 && db <= 0);
    }

    // How far along the ray it meets the plane; nothing when it runs parallel or away from it.
    std::optional<float> Hit(const Ray& ray) const;
};
