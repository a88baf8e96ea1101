#pragma once

#include "engine/math/Vector.h"

// An area by its corner with the lowest x and y, and its size. Points on the two edges at that corner are inside, points on
// the other two aren't.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect FromCorners(Vector2 low, Vector2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }

    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vector2 Position() const { return {x, y}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }

    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool Overlaps(const Rect& o) const { return o.Right() > x && o.x < Right() && o.Top() > y && o.y < Top(); }

    // Exact, since a size that differs by a little still has to be laid out anew.
    constexpr bool operator==(const Rect&) const = default;
};
