#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"
#include "engine/text/Font.h"

enum class TextAlignment : int {
    UpperLeft = 0,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};
enum class HorizontalOverflow : int { Wrap = 0, Overflow = 1 };
enum class VerticalOverflow : int { Truncate = 0, Overflow = 1 };

// How a text is laid out. Sizes are in units of the control.
struct TextSettings {
    Ref<Font> UsedFont;
    int FontSize = 14;
    FontStyle Style = FontStyle::Normal;
    Color TextColor = Color::White;
    TextAlignment Alignment = TextAlignment::UpperLeft;
    float LineSpacing = 1;  // times the font's own; lines never touch
    bool RichText = true;
    HorizontalOverflow Sideways = HorizontalOverflow::Wrap;
    VerticalOverflow Downwards = VerticalOverflow::Truncate;

    // Takes the largest font size from BestFitMin to BestFitMax at which the whole text fits, or else BestFitMin, in place of
    // FontSize.
    bool BestFit = false;
    int BestFitMin = 10, BestFitMax = 40;

    Vector2 Extents;            // of the rectangle to fill
    Vector2 Pivot{0.5f, 0.5f};  // the origin, as a fraction of the extents: (0, 0) is the lower left corner
    float Scale = 1;            // pixels in one unit
};
