/*
 * Rounds, wraps and smooths single numbers. The conversions to int all end in Whole, PingPong and
 * AngleDifference build on Repeat, and SmoothDampAngle is SmoothDamp with the target moved to
 * within half a turn of the value.
 */
#include "engine/math/Math.h"

#include "engine/math/Spring.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Math {

namespace {

std::int32_t Whole(double value) {
    using Limits = std::numeric_limits<std::int32_t>;
    if (std::isnan(value))
        return 0;
    // Clamped before the cast, because casting a double outside the range of the integer is
    // undefined behaviour.
    return static_cast<std::int32_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

}  // namespace

std::int32_t TruncateToInt(float value) { return Whole(value); }
std::int32_t TruncateToInt(double value) { return Whole(value); }
std::int32_t RoundToInt(float value) { return Whole(std::nearbyint(value)); }
std::int32_t RoundToInt(double value) { return Whole(std::nearbyint(value)); }
std::int32_t FloorToInt(float value) { return Whole(std::floor(value)); }
std::int32_t CeilToInt(float value) { return Whole(std::ceil(value)); }

float Repeat(float value, float length) noexcept {
    const float rest = value - std::floor(value / length) * length;
    // Rounding can bring rest up to length, and a length of 0 makes it NaN; both give 0.
    // Repeat(-1, 360) floors to -1 and gives 359.
    return rest > 0 && rest < length ? rest : 0;
}

float PingPong(float value, float length) noexcept {
    const float rest = Repeat(value, length * 2);
    // On the way back rest is beyond length: with length 1, a value of 1.5 gives 1 - 0.5 = 0.5.
    return length - std::fabs(rest - length);
}

float AngleDifference(float from, float to) noexcept {
    const float difference = Repeat(to - from, 360);
    return difference > 180 ? difference - 360 : difference;
}

float SmoothDamp(float value, float target, float& velocity, float smoothTime, float deltaTime) {
    if (deltaTime == 0)
        return value;
    const float next = SpringStep(value, target, velocity, smoothTime, deltaTime);
    // A rising value has passed the target when next is above it. From 0 towards 10, a next of
    // 10.2 is cut to 10, and the velocity is cleared so that the following step doesn't carry it
    // on.
    if ((target > value) == (next > target)) {
        velocity = 0;
        return target;
    }
    return next;
}

float SmoothDampAngle(float value, float target, float& velocity, float smoothTime, float deltaTime) {
    return SmoothDamp(value, value + AngleDifference(value, target), velocity, smoothTime, deltaTime);
}

}  // namespace Math
