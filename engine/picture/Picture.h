#pragma once

#include "engine/math/Color32.h"

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Pixels of a picture file, rows from the bottom up.
struct Picture {
    int Width = 0, Height = 0;
    std::vector<Color32> Pixels;

    // Of each side. Nothing larger is ever decoded, whatever a file says of itself.
    static constexpr int MaxSize = 8192;

    // From the bytes of a PNG or JPEG file. Throws FormatError when they are damaged, cut off, or something else.
    static Picture Decode(std::string_view bytes);
    // Looks at the first bytes only.
    static bool IsPicture(std::string_view bytes);
    // Without decoding it: width and height, or a FormatError.
    static std::pair<int, int> SizeOf(std::string_view bytes);

    // As a PNG file. Throws RangeError when the pixels don't fill the size.
    static std::string EncodePng(int width, int height, std::span<const Color32> pixels);
};
