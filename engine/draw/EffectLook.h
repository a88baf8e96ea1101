#pragma once

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/object/Transform.h"

#include <algorithm>
#include <cmath>
#include <vector>

// What particles and trails have in common. Internal to this folder.
namespace EffectLook {

// The colour at a place from 0 to 1, over which the colours are spread evenly; white when there are none.
inline Color At(const std::vector<Color>& colors, float part) {
    if (colors.empty())
        return Color::White;
    // NaN counts as 0.
    const float place = (part > 0 ? std::min(part, 1.0f) : 0) * static_cast<float>(colors.size() - 1);
    const auto first = static_cast<std::size_t>(place);
    return Lerp(colors[first], colors[std::min(first + 1, colors.size() - 1)], place - static_cast<float>(first));
}

// How much wider an effect is drawn on a scaled object. If the object is only stretched along one axis, the effect
// keeps its width.
inline float SizeOn(const Transform& transform) {
    const Vector3 scale = transform.WorldScale();
    const float x = std::fabs(scale.x), y = std::fabs(scale.y), z = std::fabs(scale.z);
    return std::max(std::min(x, y), std::min(std::max(x, y), z));
}

}  // namespace EffectLook
