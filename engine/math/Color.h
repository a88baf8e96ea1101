#pragma once

// Red, green, blue and opacity; not clamped.
struct Color {
    float r = 0, g = 0, b = 0, a = 1;
};
