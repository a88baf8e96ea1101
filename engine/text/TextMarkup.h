#pragma once

#include "engine/math/Color32.h"

#include <cstddef>
#include <string_view>
#include <vector>

// One correct tag of a rich text. Internal to this folder.
struct MarkupTag {
    enum class What : std::uint8_t { Bold, Italic, Size, Color, Picture };

    What Kind;
    bool IsEnd = false;      // of the nearest open one of its kind
    std::size_t Start, End;  // in bytes
    Color32 Color;
    float Size = 0;          // of a picture: its height; below 0 that of the font
    float Width = 0;         // of a picture, in heights
};

// In the order of the text, properly nested. What is unknown, malformed or never closed is left out: it is text.
std::vector<MarkupTag> FindMarkup(std::string_view text);
