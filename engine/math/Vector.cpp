/*
 * Holds the vector functions that need a square root, trigonometry or clamping. Vector2 and
 * Vector3 share templates for normalizing and damping, to which their public functions forward.
 * One limit, ShortestDirection, decides for normalizing, Angle and Slerp whether a vector is long
 * enough to have a direction.
 */
#include "engine/math/Vector.h"

#include "engine/math/Math.h"
#include "engine/math/Spring.h"

#include <cmath>

namespace {

constexpr float ShortestDirection = 1e-5f;

template <class V> V Normalized(const V& v) {
    const float length = v.Length();
    return length > ShortestDirection ? v / length : V();
}

template <class V> V SmoothDamped(const V& value, const V& target, V& velocity, float smoothTime, float deltaTime) {
    // Returns the value bit for bit and leaves the velocity alone, where the spring formula could
    // round.
    if (deltaTime == 0)
        return value;
    const V next = SpringStep(value, target, velocity, smoothTime, deltaTime);
    // Positive when the step went beyond the target: from 0 towards 10 with next at 10.5 it is 10
    // * 0.5 = 5. On the target itself it is 0, so a velocity can still carry the value away.
    if (Dot(target - value, next - target) > 0) {
        velocity = V();
        return target;
    }
    return next;
}

// Exact also for nearly equal and nearly opposite directions, where an arc cosine loses half its digits.
float Degrees(double cross, double dot) { return static_cast<float>(std::atan2(cross, dot) * (180 / M_PI)); }

}  // namespace

float Vector2::Length() const { return std::sqrt(SquaredLength()); }
float Vector3::Length() const { return std::sqrt(SquaredLength()); }
Vector2 Vector2::Normalized() const { return ::Normalized(*this); }
Vector3 Vector3::Normalized() const { return ::Normalized(*this); }

float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }

float Angle(Vector2 a, Vector2 b) noexcept { return Angle(Vector3(a), Vector3(b)); }
float Angle(const Vector3& a, const Vector3& b) noexcept {
    // Zero vectors stay zero here, and atan2(0, 0) then gives 0 degrees.
    const Vector3 from = a.Normalized(), to = b.Normalized();
    return Degrees(Cross(from, to).Length(), Dot(from, to));
}

Vector2 Lerp(Vector2 a, Vector2 b, float t) { return LerpUnclamped(a, b, Math::Clamp01(t)); }
Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return LerpUnclamped(a, b, Math::Clamp01(t)); }
Vector4 Lerp(const Vector4& a, const Vector4& b, float t) { return a + (b - a) * Math::Clamp01(t); }

// Halfway from (2, 0, 0) to (0, 4, 0) the direction has turned by 45 degrees and the length is 3,
// which gives about (2.12, 2.12, 0).
Vector3 Slerp(const Vector3& a, const Vector3& b, float t) noexcept {
    t = Math::Clamp01(t);
    const float fromLength = a.Length(), toLength = b.Length();
    if (fromLength <= ShortestDirection || toLength <= ShortestDirection)
        return LerpUnclamped(a, b, t);

    const Vector3 from = a / fromLength, to = b / toLength;
    const float cosine = Dot(from, to);
    // The part of to at right angles to from. Its length is the sine of the angle, so the angle
    // must be taken before this is normalized.
    Vector3 side = to - from * cosine;
    const float angle = std::atan2(side.Length(), cosine);
    side = side.Normalized();
    // Normalized returned zero, so both directions lie on one line and give no plane to turn in.
    if (side.SquaredLength() == 0) {
        if (cosine > 0)
            return LerpUnclamped(a, b, t);
        // Opposite: any way round is as short as another. Turn about the upright axis if possible.
        side = Cross(std::fabs(from.y) < 0.99f ? Vector3::Up : Vector3::Right, from).Normalized();
    }
    return (from * std::cos(angle * t) + side * std::sin(angle * t)) * Math::LerpUnclamped(fromLength, toLength, t);
}

Vector2 SmoothDamp(Vector2 value, Vector2 target, Vector2& velocity, float smoothTime, float deltaTime) {
    return SmoothDamped(value, target, velocity, smoothTime, deltaTime);
}
Vector3 SmoothDamp(const Vector3& value, const Vector3& target, Vector3& velocity, float smoothTime, float deltaTime) {
    return SmoothDamped(value, target, velocity, smoothTime, deltaTime);
}
