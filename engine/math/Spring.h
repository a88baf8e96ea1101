#pragma once

#include <algorithm>

// One step of a critically damped spring, for numbers and vectors alike. It may pass the target, which the caller has to handle.
template <class V> V SpringStep(const V& value, const V& target, V& velocity, float smoothTime, float deltaTime) {
    const float w = 2 / std::max(0.0001f, smoothTime);
    const float x = w * deltaTime;
    const float damping = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const V change = value - target;
    const V step = (velocity + w * change) * deltaTime;
    velocity = (velocity - w * step) * damping;
    return (value - change) + (change + step) * damping;
}
