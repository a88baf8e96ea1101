#pragma once

// Vectors of 32-bit floats. Left-handed space: x right, y up, z forward.
//
// == calls two vectors equal when the square of their distance is below 1e-10, so what has been computed in two ways
// still compares as one expects. Exactly() compares without such a tolerance.

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    constexpr Vector2& operator/=(float s) { return *this = *this / s; }

    constexpr float SquaredLength() const { return x * x + y * y; }
    float Length() const;
    Vector2 Normalized() const;  // zero when the length is at most 1e-5
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
    constexpr explicit operator Vector2() const { return {x, y}; }

    constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr Vector3& operator/=(float s) { return *this = *this / s; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const;
    Vector3 Normalized() const;  // zero when the length is at most 1e-5

    static const Vector3 Zero, One, Right, Up, Forward;
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    constexpr Vector4 operator+(const Vector4& o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
    constexpr Vector4 operator-(const Vector4& o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
    constexpr Vector4 operator*(float s) const { return {x * s, y * s, z * s, w * s}; }
    constexpr Vector4 operator/(float s) const { return {x / s, y / s, z / s, w / s}; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z + w * w; }
};

constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
constexpr Vector3 operator*(float s, const Vector3& v) { return v * s; }
constexpr Vector4 operator*(float s, const Vector4& v) { return v * s; }

constexpr bool operator==(Vector2 a, Vector2 b) { return (a - b).SquaredLength() < 1e-10f; }
constexpr bool operator==(const Vector3& a, const Vector3& b) { return (a - b).SquaredLength() < 1e-10f; }
constexpr bool operator==(const Vector4& a, const Vector4& b) { return (a - b).SquaredLength() < 1e-10f; }
constexpr bool Exactly(Vector2 a, Vector2 b) { return a.x == b.x && a.y == b.y; }
constexpr bool Exactly(const Vector3& a, const Vector3& b) { return a.x == b.x && a.y == b.y && a.z == b.z; }

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Component by component.
constexpr Vector2 Scale(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

float Distance(Vector2 a, Vector2 b);
float Distance(const Vector3& a, const Vector3& b);
// Degrees from 0 to 180; 0 when one of them has no direction.
float Angle(Vector2 a, Vector2 b) noexcept;
float Angle(const Vector3& a, const Vector3& b) noexcept;

// From a (t = 0) to b (t = 1); t is clamped to that range.
Vector2 Lerp(Vector2 a, Vector2 b, float t);
Vector3 Lerp(const Vector3& a, const Vector3& b, float t);
Vector4 Lerp(const Vector4& a, const Vector4& b, float t);
constexpr Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 LerpUnclamped(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * t; }
// Turns the direction about the origin at an even speed, and interpolates the length. With a zero vector the same as Lerp.
Vector3 Slerp(const Vector3& a, const Vector3& b, float t) noexcept;

// One step of a critically damped spring towards the target. A value that comes towards the target doesn't pass it, but one that
// is there already can still be carried away by its velocity. From rest, about 60 % of the way is done after smoothTime seconds.
// The velocity belongs to the caller, who keeps it from step to step.
Vector2 SmoothDamp(Vector2 value, Vector2 target, Vector2& velocity, float smoothTime, float deltaTime);
Vector3 SmoothDamp(const Vector3& value, const Vector3& target, Vector3& velocity, float smoothTime, float deltaTime);
