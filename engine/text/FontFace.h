#pragma once

#include "engine/math/Math.h"
#include "engine/text/Font.h"

#include <memory>
#include <vector>

struct FT_Outline_;

// How the characters of a font look at one size and in one style. Lengths are pixels. Internal to this folder.
class Font::Face {
public:
    struct Glyph {
        bool IsMeasured = false;
        std::int16_t Advance = 0;   // to where the next one starts; 0 for marks, which stand on the letter before them
        // Once drawn, while the picture is of the same round: where its lower left corner is. Without width there is
        // nothing to see.
        std::int16_t Width = 0;
        std::int16_t Before = 0;    // so far to the left of its start, for marks
        std::int16_t Above = 0;     // so far above the ascent, as marks on marks do
        std::uint16_t X = 0, Y = 0;
        std::uint16_t Round = 0;
    };

    Face(Shapes& shapes, float pixelSize, FontStyle style);

    // All shapes reach from the descent below the baseline to the ascent above it, and some further.
    int Ascent = 1, Descent = 0;
    int LineGap = 1;            // between lines, at their natural spacing
    float TexelsPerPixel = 1;   // less for large ones, which are drawn smaller

    // Only how far it reaches. Stays where it is.
    Glyph& Measure(char32_t character) {
        const std::size_t page = character / PageSize;
        if (page < m_Pages.size() && m_Pages[page])
            if (Glyph& glyph = m_Pages[page][character % PageSize]; glyph.IsMeasured) [[likely]]
                return glyph;
        return MeasureNew(character);
    }
    bool Has(char32_t character) const;
    // Puts it into the font's picture.
    void Draw(char32_t character, Glyph& glyph);

private:
    static constexpr std::size_t PageSize = 128;

    Glyph& MeasureNew(char32_t character);
    FT_Outline_* OutlineOf(char32_t character) const;
    int TexelsBelow() const { return Math::CeilToInt(static_cast<float>(Descent) * TexelsPerPixel); }

    Shapes& m_Shapes;
    const float m_Size;  // as drawn
    const bool m_Bold, m_Italic;
    std::vector<std::unique_ptr<Glyph[]>> m_Pages;
};
