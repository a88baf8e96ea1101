/*
 * Builds planes from a point and a normal or from three points, and finds where rays meet them.
 */
#include "engine/math/Plane.h"

// Distance is computed from the normalized Normal, which is declared, and so initialized, before
// it.
Plane::Plane(const Vector3& normal, const Vector3& point) : Normal(normal.Normalized()), Distance(-Dot(Normal, point)) {}

Plane::Plane(const Vector3& a, const Vector3& b, const Vector3& c) : Plane(Cross(b - a, c - a), a) {}

std::optional<float> Plane::Hit(const Ray& ray) const {
    // Negative when the ray runs against the normal. From 5 above the plane, straight down, the
    // distance is -5 / -1 = 5.
    const float approach = Dot(ray.Direction, Normal);
    const float distance = -DistanceTo(ray.Origin) / approach;
    // A parallel ray gives no finite distance.
    if (!(distance >= 0 && distance <= 3.4028235e38f))
        return std::nullopt;
    return distance;
}
