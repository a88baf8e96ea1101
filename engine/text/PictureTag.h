#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

// <quad name=icon size=20 width=1 /> in a rich text keeps a place for a picture, which somebody else shows there.
struct PictureTag {
    std::size_t Start, End;  // in bytes
    std::string_view Name;   // a part of the text, blanks at its ends included
    float Size;              // the height; below 0 that of the font
    float Width;             // in heights
};

// In the order of the text. A name goes up to the first correct end, whatever it holds on the way.
std::vector<PictureTag> FindPictures(std::string_view text);
