#include "engine/math/Quaternion.h"

#include "engine/math/Math.h"

#include <cmath>
#include <limits>

namespace {

// Degrees in [0, 360), also once they are rounded to 32 bits.
float FullTurn(double radians) {
    double degrees = radians * (180 / M_PI);
    if (degrees < 0)
        degrees += 360;
    const float rounded = static_cast<float>(degrees);
    return rounded < 360 ? rounded : 0;
}

// The rotation to these three axes, which are perpendicular to one another and of length 1.
Quaternion FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
    // Each formula is for the case that a certain component is at least 0.5, so that Normalized never divides by a small number.
    const float trace = x.x + y.y + z.z;
    Quaternion q;
    if (trace > 0)
        q = {y.z - z.y, z.x - x.z, x.y - y.x, 1 + trace};
    else if (x.x >= y.y && x.x >= z.z)
        q = {1 + x.x - y.y - z.z, x.y + y.x, z.x + x.z, y.z - z.y};
    else if (y.y >= z.z)
        q = {x.y + y.x, 1 + y.y - x.x - z.z, y.z + z.y, z.x - x.z};
    else
        q = {z.x + x.z, y.z + z.y, 1 + z.z - x.x - y.y, x.y - y.x};
    return q.Normalized();
}

Quaternion Blend(const Quaternion& a, float partOfA, const Quaternion& b, float partOfB) {
    return Quaternion{
        a.x * partOfA + b.x * partOfB, a.y * partOfA + b.y * partOfB, a.z * partOfA + b.z * partOfB, a.w * partOfA + b.w * partOfB}
        .Normalized();
}

}  // namespace

Quaternion Quaternion::Euler(float x, float y, float z) noexcept {
    constexpr float Half = Math::DegreesToRadians / 2;
    const float sx = std::sin(x * Half), cx = std::cos(x * Half);
    const float sy = std::sin(y * Half), cy = std::cos(y * Half);
    const float sz = std::sin(z * Half), cz = std::cos(z * Half);
    return {cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz, cy * cx * cz + sy * sx * sz};
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) noexcept {
    const Vector3 direction = axis.Normalized();
    if (direction.SquaredLength() == 0)
        return Identity;
    const float half = degrees * (Math::DegreesToRadians / 2);
    const Vector3 v = direction * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) noexcept {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    if (a.SquaredLength() == 0 || b.SquaredLength() == 0)
        return Identity;
    const float cosine = Dot(a, b);
    if (cosine < -0.999999f)  // Opposite: half a turn, about the upright axis if possible.
        return AngleAxis(180, std::fabs(a.y) < 0.99f ? Vector3::Up - a * a.y : Vector3::Right - a * a.x);
    const Vector3 axis = Cross(a, b);
    return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::Look(const Vector3& forward, const Vector3& up) {
    const Vector3 z = forward.Normalized();
    if (z.SquaredLength() == 0)
        return Identity;
    const Vector3 x = Cross(up, z).Normalized();
    if (x.SquaredLength() == 0)  // Straight up or down: no side is preferred.
        return FromTo(Vector3::Forward, z);
    return FromAxes(x, Cross(z, x), z);
}

Vector3 Quaternion::EulerAngles() const noexcept {
    const Quaternion q = Normalized();
    const double x = q.x, y = q.y, z = q.z, w = q.w;
    // Elements of the rotation's matrix: yaw * pitch * roll.
    const double sinPitch = 2 * (w * x - y * z);
    const double cosPitchSinRoll = 2 * (x * y + w * z), cosPitchCosRoll = 1 - 2 * (x * x + z * z);
    const double cosPitch = std::hypot(cosPitchSinRoll, cosPitchCosRoll);
    const float pitch = FullTurn(std::atan2(sinPitch, cosPitch));
    if (cosPitch < 1e-5)  // Straight up or down: yaw and roll turn about the same axis. All of it is called yaw.
        return {pitch, FullTurn(std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z))), 0};
    return {
        pitch, FullTurn(std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y))), FullTurn(std::atan2(cosPitchSinRoll, cosPitchCosRoll))};
}

Quaternion Quaternion::Inverse() const noexcept {
    const Quaternion q = Normalized();
    return {-q.x, -q.y, -q.z, q.w};
}

Quaternion Quaternion::Normalized() const {
    const double squaredLength = double(x) * x + double(y) * y + double(z) * z + double(w) * w;
    if (!(squaredLength > 0 && squaredLength <= std::numeric_limits<double>::max()))
        return Identity;
    // A length of 1 but for rounding errors is left alone: so a rotation doesn't change when it is stored and read again.
    if (std::fabs(squaredLength - 1) < 2e-7)
        return *this;
    const double s = 1 / std::sqrt(squaredLength);
    return {float(x * s), float(y * s), float(z * s), float(w * s)};
}

float Angle(const Quaternion& a, const Quaternion& b) noexcept {
    const Quaternion turn = a.Inverse() * b.Normalized();
    const double sine = std::sqrt(double(turn.x) * turn.x + double(turn.y) * turn.y + double(turn.z) * turn.z);
    return static_cast<float>(std::atan2(sine, std::fabs(turn.w)) * (360 / M_PI));
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) noexcept {
    const Quaternion from = a.Normalized(), to = b.Normalized();
    const float cosine = Dot(from, to);
    if (std::fabs(cosine) > 0.9995f)  // Nearly the same: the straight line is as good.
        return Lerp(from, to, t);
    t = Math::Clamp01(t);
    const float angle = std::acos(std::fabs(cosine));
    return Blend(from, std::sin((1 - t) * angle), to, cosine < 0 ? -std::sin(t * angle) : std::sin(t * angle));
}

Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t) noexcept {
    const Quaternion from = a.Normalized(), to = b.Normalized();
    t = Math::Clamp01(t);
    return Blend(from, 1 - t, to, Dot(from, to) < 0 ? -t : t);
}
