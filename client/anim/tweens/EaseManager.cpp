#include "client/anim/tweens/EaseManager.h"

#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <cmath>

namespace {

constexpr float Pi = 3.1415927f, HalfPi = 1.5707964f, TwoPi = 6.2831855f;

constexpr float Power(float base, int exponent) {
    float result = base;
    while (--exponent > 0)
        result *= base;
    return result;
}

// Both halves of a curve that is slow at both ends.
float InOutPower(float t, int exponent) {
    const float v = 2 * t;
    if (v < 1)
        return 0.5f * Power(v, exponent);
    const float rest = Power(v - 2, exponent);
    return exponent % 2 ? 0.5f * (rest + 2) : -0.5f * (rest - 2);
}

// A ball that comes to rest: four arcs, each lower than the one before.
float Bounce(float t) {
    const auto arc = [t](float middle, float height) { return 7.5625f * (t - middle) * (t - middle) + height; };
    if (t < 1 / 2.75f)
        return arc(0, 0);
    if (t < 2 / 2.75f)
        return arc(1.5f / 2.75f, 0.75f);
    if (t < 2.5 / 2.75)
        return arc(2.25f / 2.75f, 0.9375f);
    return arc(2.625f / 2.75f, 0.984375f);
}

// Goes below 0 first, farther the larger runUp is.
float Back(float t, float runUp) { return t * t * ((runUp + 1) * t - runUp); }

float Wave(float t) { return std::sin((t - 0.075f) * TwoPi / 0.3f); }

float Spring(float t) {
    const float c = Math::Clamp01(t);
    const float swing = std::sin(c * Pi * (0.2f + 2.5f * c * c * c)) * std::pow(1 - c, 2.2f);
    return (swing + c) * (1 + 1.2f * (1 - c));
}

// Returns how much of the way is done at the time t. Both begin at 0 and end at 1.
float Ease(float t, EaseType type) {
    constexpr float RunUp = 1.70158f, LongRunUp = RunUp * 1.525f;
    const float v = 2 * t;
    switch (type) {
    case EaseType::easeInQuad: return Power(t, 2);
    case EaseType::easeOutQuad: return -t * (t - 2);
    case EaseType::easeInOutQuad: return v < 1 ? 0.5f * v * v : -0.5f * ((v - 1) * (v - 3) - 1);
    case EaseType::easeInCubic: return Power(t, 3);
    case EaseType::easeOutCubic: return Power(t - 1, 3) + 1;
    case EaseType::easeInOutCubic: return InOutPower(t, 3);
    case EaseType::easeInQuart: return Power(t, 4);
    case EaseType::easeOutQuart: return -(Power(t - 1, 4) - 1);
    case EaseType::easeInOutQuart: return InOutPower(t, 4);
    case EaseType::easeInQuint: return Power(t, 5);
    case EaseType::easeOutQuint: return Power(t - 1, 5) + 1;
    case EaseType::easeInOutQuint: return InOutPower(t, 5);

    case EaseType::easeInSine: return 1 - std::cos(t * HalfPi);
    case EaseType::easeOutSine: return std::sin(t * HalfPi);
    case EaseType::easeInOutSine: return -0.5f * (std::cos(Pi * t) - 1);
    case EaseType::easeInExpo: return std::exp2(10 * (t - 1));
    case EaseType::easeOutExpo: return 1 - std::exp2(-10 * t);
    case EaseType::easeInOutExpo: return v < 1 ? 0.5f * std::exp2(10 * (v - 1)) : 0.5f * (2 - std::exp2(-10 * (v - 1)));
    case EaseType::easeInCirc: return -(std::sqrt(1 - t * t) - 1);
    case EaseType::easeOutCirc: return std::sqrt(1 - (t - 1) * (t - 1));
    case EaseType::easeInOutCirc: return v < 1 ? -0.5f * (std::sqrt(1 - v * v) - 1) : 0.5f * (std::sqrt(1 - (v - 2) * (v - 2)) + 1);

    case EaseType::spring: return Spring(t);
    case EaseType::easeInBounce: return 1 - Bounce(1 - t);
    case EaseType::easeOutBounce: return Bounce(t);
    case EaseType::easeInOutBounce: return t < 0.5f ? (1 - Bounce(1 - v)) * 0.5f : Bounce(v - 1) * 0.5f + 0.5f;
    case EaseType::easeInBack: return Back(t, RunUp);
    case EaseType::easeOutBack: return 1 - Back(1 - t, RunUp);
    case EaseType::easeInOutBack: return v < 1 ? 0.5f * Back(v, LongRunUp) : 0.5f * (2 - Back(2 - v, LongRunUp));

    case EaseType::easeInElastic: return t == 0 || t == 1 ? t : -std::exp2(10 * (t - 1)) * Wave(t - 1);
    case EaseType::easeOutElastic: return t == 0 || t == 1 ? t : std::exp2(-10 * t) * Wave(t) + 1;
    case EaseType::easeInOutElastic:
        if (t == 0 || v == 2)
            return t;
        return v < 1 ? -0.5f * std::exp2(10 * (v - 1)) * Wave(v - 1) : 1 + 0.5f * std::exp2(-10 * (v - 1)) * Wave(v - 1);

    default: return Math::Clamp01(t);
    }
}

}  // namespace

float EaseManager::EasingFromType(float start, float end, float value, EaseType type) { return start + (end - start) * Ease(value, type); }

namespace {

const Class<EaseType> s_EaseTypeClass("Motiva.EaseType");

}  // namespace
