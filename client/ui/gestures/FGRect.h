#pragma once

#include "engine/math/Vector.h"

#include <string>

// Part of the screen in pixels, edges included. It is made from the numbers of the designers, whose screen is
// Fingrid's designTimeResolution, and grows with the real one.
struct FGRect {
    FGRect(float x, float y, float width, float height);
    FGRect(float width, float height, Vector2 center);
    static FGRect InPixels(float x, float y, float width, float height);  // just so large
    static FGRect Anywhere();  // on the screen, also when that is turned or unfolded

    float x, y, width, height;

    float xMin() const { return x; }
    float yMin() const { return y; }
    float xMax() const { return x + width; }
    float yMax() const { return y + height; }
    Vector2 center() const { return {x + width * 0.5f, y + height * 0.5f}; }

    bool contains(Vector2 point) const;
    // Larger by so much on either side, again in the designers' numbers.
    FGRect copyWithExpansion(float xExpansion, float yExpansion) const;
    FGRect copyWithExpansion(float allSides) const { return copyWithExpansion(allSides, allSides); }
};

std::string ToText(const FGRect& rect);
