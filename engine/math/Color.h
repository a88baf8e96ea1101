#pragma once

// Red, green, blue and opacity; not clamped.
struct Color {
    float r = 0, g = 0, b = 0, a = 1;

    static const Color White, Black, Clear;

    constexpr Color operator+(const Color& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(const Color& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }

    // Nearly the same, as with vectors.
    constexpr bool operator==(const Color& o) const {
        const Color d = *this - o;
        return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
    }
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

// From a (t = 0) to b (t = 1); t is clamped to that range.
constexpr Color Lerp(const Color& a, const Color& b, float t) { return a + (b - a) * (t < 0 ? 0 : t > 1 ? 1 : t); }
