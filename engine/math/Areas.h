#pragma once

#include "engine/math/Rect.h"

#include <algorithm>

constexpr float AreaOf(const Rect& rect) { return rect.width * rect.height; }

// What lies in both. The width or height is 0 or less when nothing does.
constexpr Rect Intersection(const Rect& a, const Rect& b) {
    return Rect::FromCorners({std::max(a.x, b.x), std::max(a.y, b.y)}, {std::min(a.Right(), b.Right()), std::min(a.Top(), b.Top())});
}
