#pragma once

#include "engine/picture/Picture.h"

#include <string>

// A part of the screen, in pixels from the bottom left.
struct Area {
    int Left, Bottom, Width, Height;
};

// What a picture of the game shows.
class Sight {
public:
    explicit Sight(const std::string& file);

    // These functions return numbers of pixels. CountLike counts those that have this color, or nearly.
    int CountLike(const Area& area, Color32 color) const;
    int Eyes(const Area& area) const;
    int Stars(const Area& area) const;
    int Sproutlings(const Area& area) const { return CountLike(area, {162, 207, 110, 255}); }
    int Pebblets(const Area& area) const { return CountLike(area, {169, 163, 184, 255}); }

    // Returns the share of pixels that differ from another picture's, from 0 to 1.
    double Difference(const Sight& other, const Area& area) const;
    double Difference(const Sight& other) const { return Difference(other, {0, 0, m_Picture.Width, m_Picture.Height}); }

private:
    template <class Test> int Count(const Area& area, Test test) const;

    Picture m_Picture;
};
