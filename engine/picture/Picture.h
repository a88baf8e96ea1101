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

    // The most pixels of each side. Larger pictures aren't decoded: a hostile file could claim any size.
    static constexpr int MaxSize = 8192;

    // Decodes the bytes of a PNG or JPEG file. Throws FormatError when they are something else or too damaged to decode, or
    // when a side is longer than MaxSize.
    static Picture Decode(std::string_view bytes);
    // Whether the first bytes are those of a PNG or JPEG file. The rest isn't checked.
    static bool IsPicture(std::string_view bytes);
    // Returns width and height, without decoding the pixels. Throws FormatError when the bytes are no PNG or JPEG file,
    // or a side is longer than MaxSize.
    static std::pair<int, int> SizeOf(std::string_view bytes);

    // Returns the pixels as a PNG file. Throws RangeError when there are none, or their number isn't width * height.
    static std::string EncodePng(int width, int height, std::span<const Color32> pixels);
};
