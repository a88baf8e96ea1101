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
        std::int16_t Advance = 0;   // to the next glyph's start; 0 for marks, which stand on the letter before them
        // Set when the glyph is drawn, and valid while Round is that of the GlyphPicture. X and Y are its lower left
        // corner there, in texels. Width 0: there is nothing to see.
        std::int16_t Width = 0;
        std::int16_t Before = 0;    // how far it reaches to the left of its start; only for marks and ThaiShapes::Am
        std::int16_t Above = 0;     // how far it reaches above the ascent, as marks on marks do
        std::uint16_t X = 0, Y = 0;
        std::uint16_t Round = 0;
    };

    Face(Shapes& shapes, float pixelSize, FontStyle style);

    // Every glyph's picture reaches from Descent below the baseline to Ascent above it, a few even higher.
    int Ascent = 1, Descent = 0;
    int LineGap = 1;            // between lines, at their natural spacing
    float TexelsPerPixel = 1;   // below 1 for large sizes, which are drawn smaller and stretched

    // Returns a character's glyph, of which only the advance is set before Draw. The reference is valid as long as this face.
    Glyph& Measure(char32_t character) {
        const std::size_t page = character / PageSize;
        if (page < m_Pages.size() && m_Pages[page])
            if (Glyph& glyph = m_Pages[page][character % PageSize]; glyph.IsMeasured) [[likely]]
                return glyph;
        return MeasureNew(character);
    }
    bool Has(char32_t character) const;
    // Draws the glyph into the font's GlyphPicture.
    void Draw(char32_t character, Glyph& glyph);

private:
    static constexpr std::size_t PageSize = 128;

    Glyph& MeasureNew(char32_t character);
    FT_Outline_* OutlineOf(char32_t character) const;
    int TexelsBelow() const { return Math::CeilToInt(static_cast<float>(Descent) * TexelsPerPixel); }

    Shapes& m_Shapes;
    const float m_Size;
    const bool m_Bold, m_Italic;
    std::vector<std::unique_ptr<Glyph[]>> m_Pages;
};
