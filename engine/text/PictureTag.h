#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

// The tag <quad name=icon size=20 width=1 /> in a rich text. A Text only keeps a place free there: classes that derive from it
// can show the picture.
struct PictureTag {
    std::size_t Start, End;  // in bytes
    std::string_view Name;   // points into the text; blanks at its ends are part of it
    float Size;              // the height; below 0: the font size
    float Width;             // relative to the height
};

// Returns the tags in the order of the text. A name ends at the first correct " size=20 width=1 />" after its first character,
// whatever it contains.
std::vector<PictureTag> FindPictures(std::string_view text);
