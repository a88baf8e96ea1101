#pragma once

#include <cstdint>

// Arithmetic on single numbers. Angles are in degrees.
namespace Math {

inline constexpr float Pi = 3.14159265f;
inline constexpr float DegreesToRadians = 0.017453292f;
inline constexpr float RadiansToDegrees = 57.29578f;

constexpr float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
constexpr int Clamp(int value, int low, int high) { return value < low ? low : value > high ? high : value; }
constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }

// From a (t = 0) to b (t = 1); t is clamped to that range.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }

// To whole numbers. Values outside the range become its nearest end, NaN becomes 0.
std::int32_t TruncateToInt(float value);   // toward zero
std::int32_t TruncateToInt(double value);
std::int32_t RoundToInt(float value);      // to the nearest, a half to the even neighbour
std::int32_t RoundToInt(double value);
std::int32_t FloorToInt(float value);
std::int32_t CeilToInt(float value);

// The value's place in a range of the given length that repeats: from 0 up to, not including, length.
float Repeat(float value, float length) noexcept;
// The same for a range that is walked to and fro: from 0 to length.
float PingPong(float value, float length) noexcept;
// The shortest turn from one angle to another, in (-180, 180].
float AngleDifference(float from, float to) noexcept;

// One step of a critically damped spring towards the target. A value that comes towards the target doesn't pass it, but one that
// is there already can still be carried away by its velocity. From rest, about 60 % of the way is done after smoothTime seconds.
// The velocity belongs to the caller, who keeps it from step to step.
float SmoothDamp(float value, float target, float& velocity, float smoothTime, float deltaTime);
// The same for angles: goes the shorter way round.
float SmoothDampAngle(float value, float target, float& velocity, float smoothTime, float deltaTime);

}  // namespace Math
