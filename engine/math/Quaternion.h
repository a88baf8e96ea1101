#pragma once

#include "engine/math/Vector.h"

// A rotation. The product a * b turns by b first. The all-zero value counts as no rotation.
//
// Angles are in degrees: x is the pitch, y the yaw, which turns forward to the right, z the roll. They apply about fixed
// axes, z first, then x, then y.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion Identity;

    static Quaternion Euler(float x, float y, float z) noexcept;
    static Quaternion Euler(const Vector3& angles) noexcept { return Euler(angles.x, angles.y, angles.z); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis) noexcept;
    // The shortest turn that brings one direction to the other.
    static Quaternion FromTo(const Vector3& from, const Vector3& to) noexcept;
    // Turns z to the forward direction, and y as near as possible to up. No rotation when forward is zero.
    static Quaternion Look(const Vector3& forward, const Vector3& up = Vector3::Up);

    // Angles from 0 up to, not including, 360; x only in [0, 90] and [270, 360).
    Vector3 EulerAngles() const noexcept;
    Quaternion Inverse() const noexcept;
    // The same rotation with length 1; Identity for an invalid one (all zero, not finite). A Transform normalizes every
    // rotation that it gets.
    Quaternion Normalized() const;

    constexpr bool IsZero() const { return x == 0 && y == 0 && z == 0 && w == 0; }

    constexpr Quaternion operator*(const Quaternion& b) const {
        if (IsZero())
            return b;
        if (b.IsZero())
            return *this;
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z, w * b.z + z * b.w + x * b.y - y * b.x,
                w * b.w - x * b.x - y * b.y - z * b.z};
    }
    constexpr Vector3 operator*(const Vector3& v) const {
        const float x2 = x + x, y2 = y + y, z2 = z + z;
        const float xx = x * x2, yy = y * y2, zz = z * z2, xy = x * y2, xz = x * z2, yz = y * z2;
        const float wx = w * x2, wy = w * y2, wz = w * z2;
        return {(1 - (yy + zz)) * v.x + (xy - wz) * v.y + (xz + wy) * v.z, (xy + wz) * v.x + (1 - (xx + zz)) * v.y + (yz - wx) * v.z,
                (xz - wy) * v.x + (yz + wx) * v.y + (1 - (xx + yy)) * v.z};
    }
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

constexpr float Dot(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// Nearly the same components: the dot product is above 0.999999. -q is the same rotation as q, but not equal to it.
constexpr bool operator==(const Quaternion& a, const Quaternion& b) { return Dot(a, b) > 0.999999f; }

// Degrees between two rotations, 0 to 180.
float Angle(const Quaternion& a, const Quaternion& b) noexcept;

// From a (t = 0) to b (t = 1), the shorter way round; t is clamped to that range. Slerp turns at an even speed, Lerp
// is cheaper and gives the same path.
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) noexcept;
Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t) noexcept;
