#pragma once

#include "engine/math/Color32.h"

#include <cstddef>
#include <string_view>
#include <vector>

// One correct tag of a rich text. Internal to this folder.
struct MarkupTag {
    enum class What : std::uint8_t { Bold, Italic, Size, Color, Picture };

    What Kind;
    bool IsEnd = false;      // closes the nearest open tag of its kind
    std::size_t Start, End;  // in bytes
    Color32 Color;
    float Size = 0;          // the font size, or the height of a picture; below 0: as high as the font
    float Width = 0;         // of a picture, relative to its height
};

// Returns the correct tags in the order of the text, properly nested. Unknown, malformed and unclosed ones are left
// out: they are shown as text.
std::vector<MarkupTag> FindMarkup(std::string_view text);
