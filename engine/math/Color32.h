#pragma once

#include "engine/math/Color.h"

#include <cstdint>

// A colour as vertices and pictures hold it: 8 bits a channel.
struct Color32 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    // Clamped to 0..1; NaN becomes 0.
    constexpr Color32(const Color& c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
    constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr std::uint8_t Byte(float f) { return !(f > 0) ? 0 : f >= 1 ? 255 : static_cast<std::uint8_t>(f * 255.0f + 0.5f); }
};
