#pragma once

#include <optional>

class CanvasScaler;

// Screen pixels in a unit of a canvas's reference resolution, each axis by itself. Never 0, since callers divide by them.
struct ScreenScale {
    float Width, Height;

    // Returns null if the width or height of the scaler's reference resolution isn't above 0.
    static std::optional<ScreenScale> Of(const CanvasScaler& scaler);
    // What the scaler has to match so that the whole reference area is in view: 0 for the width, 1 for the height.
    float Match() const { return Width < Height ? 0 : 1; }
};
