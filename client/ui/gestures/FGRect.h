#pragma once

#include "engine/math/Vector.h"

#include <string>

// A part of the screen in pixels, edges included. Its constructors take places and sizes as on a screen of Fingrid's
// designTimeResolution, for which designers work, and multiply them by Fingrid's runtimeScaleModifier.
struct FGRect {
    FGRect(float x, float y, float width, float height);
    FGRect(float width, float height, Vector2 center);
    static FGRect InPixels(float x, float y, float width, float height);  // not scaled
    static FGRect Anywhere();  // all of the screen, also after it was turned or unfolded

    float x, y, width, height;

    float xMin() const { return x; }
    float yMin() const { return y; }
    float xMax() const { return x + width; }
    float yMax() const { return y + height; }
    Vector2 center() const { return {x + width * 0.5f, y + height * 0.5f}; }

    bool contains(Vector2 point) const;
    // A copy that is larger by so much on each side. These sizes are scaled, too.
    FGRect copyWithExpansion(float xExpansion, float yExpansion) const;
    FGRect copyWithExpansion(float allSides) const { return copyWithExpansion(allSides, allSides); }
};

std::string ToText(const FGRect& rect);
