#pragma once

// How a tween's way is spread over its time: slowly at the start (In), at the end (Out), or at both.
enum class EaseType : int {
    none,  // by the tween's own curve
    easeInQuad,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInQuint,
    easeOutQuint,
    easeInOutQuint,
    easeInSine,
    easeOutSine,
    easeInOutSine,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInCirc,
    easeOutCirc,
    easeInOutCirc,
    linear,
    spring,
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,           // the Back types go beyond the ends of the way
    easeInElastic,
    easeOutElastic,
    easeInOutElastic,  // the Elastic types swing beyond the ends of the way
    punch,  // as linear
};

class EaseManager {
public:
    // Goes from start to end while value goes from 0 to 1. Types without a function of their own, and numbers that are no type, are
    // linear. The exponential ones miss their slow ends by up to a thousandth.
    static float EasingFromType(float start, float end, float value, EaseType type);
};
