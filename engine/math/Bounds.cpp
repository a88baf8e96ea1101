/*
 * Answers overlap and ray questions about boxes, and grows or moves them. The tests work on the
 * corners that Min and Max derive, and touching counts as a hit. Include goes through corners as
 * well, while Transformed maps centre and extents directly.
 */
#include "engine/math/Bounds.h"

#include "engine/math/Matrix.h"

#include <algorithm>
#include <cmath>
#include <limits>

bool Bounds::Contains(const Vector3& p) const {
    const Vector3 away = p - Center;
    return std::fabs(away.x) <= Extents.x && std::fabs(away.y) <= Extents.y && std::fabs(away.z) <= Extents.z;
}

bool Bounds::Intersects(const Bounds& o) const {
    return Min().x <= o.Max().x && Max().x >= o.Min().x && Min().y <= o.Max().y && Max().y >= o.Min().y && Min().z <= o.Max().z &&
           Max().z >= o.Min().z;
}

std::optional<float> Bounds::Hit(const Ray& ray) const {
    float enter = 0, leave = std::numeric_limits<float>::infinity();
    // Narrows the stretch from enter to leave to the part between two opposite faces. With faces
    // at 2 and 4 and origin 0, direction 1 gives 2 and 4; direction -1 gives -2 and -4, so leave
    // drops below enter and the box is missed.
    const auto cut = [&](float origin, float direction, float low, float high) {
        // Dividing would give 0 / 0, a NaN, for an origin exactly on a face.
        if (direction == 0)
            return origin >= low && origin <= high;
        const float a = (low - origin) / direction, b = (high - origin) / direction;
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
        return enter <= leave;
    };
    const Vector3 low = Min(), high = Max();
    const Vector3& from = ray.Origin;
    const Vector3& to = ray.Direction;
    if (cut(from.x, to.x, low.x, high.x) && cut(from.y, to.y, low.y, high.y) && cut(from.z, to.z, low.z, high.z))
        return enter;
    return std::nullopt;
}

void Bounds::Include(const Vector3& point) { Include(Bounds{point, {}}); }

void Bounds::Include(const Bounds& other) {
    const Vector3 a = Min(), b = Max(), c = other.Min(), d = other.Max();
    *this = FromCorners(
        {std::min(a.x, c.x), std::min(a.y, c.y), std::min(a.z, c.z)}, {std::max(b.x, d.x), std::max(b.y, d.y), std::max(b.z, d.z)});
}

Bounds Bounds::Transformed(const Matrix& matrix) const {
    // The absolute values pick the corner that reaches farthest along this axis. Turned by 45
    // degrees about z, extents (1, 1, 1) become about (1.41, 1.41, 1).
    const auto reach = [&](int row) {
        return std::fabs(matrix(row, 0)) * Extents.x + std::fabs(matrix(row, 1)) * Extents.y + std::fabs(matrix(row, 2)) * Extents.z;
    };
    return {matrix.Point(Center), {reach(0), reach(1), reach(2)}};
}
