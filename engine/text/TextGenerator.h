#pragma once

#include "engine/draw/Vertex.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"
#include "engine/text/Font.h"

#include <span>
#include <string_view>
#include <vector>

enum class TextAlignment : int {
    UpperLeft = 0, UpperCenter, UpperRight,
    MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight,
};
enum class HorizontalOverflow : int { Wrap = 0, Overflow = 1 };
enum class VerticalOverflow : int { Truncate = 0, Overflow = 1 };

// What a text is laid out with. Sizes are units of the control.
struct TextSettings {
    Ref<Font> UsedFont;
    int FontSize = 14;
    FontStyle Style = FontStyle::Normal;
    Color TextColor = Color::White;
    TextAlignment Alignment = TextAlignment::UpperLeft;
    float LineSpacing = 1;  // times the font's own; lines never touch
    bool RichText = true;
    HorizontalOverflow Sideways = HorizontalOverflow::Wrap;
    VerticalOverflow Downwards = VerticalOverflow::Truncate;

    // The largest font size from min to max at which everything fits, instead of FontSize.
    bool BestFit = false;
    int BestFitMin = 10, BestFitMax = 40;

    Vector2 Extents;           // of the rectangle to fill
    Vector2 Pivot{0.5f, 0.5f}; // the point of it that is (0, 0)
    float Scale = 1;           // pixels in one unit
};

// Lays texts out: turns them into lines and glyphs.
//
// All indices and counts are in UTF-16 units. Everything it gives is in pixels, y up, from the pivot of the rectangle.
// Markup of rich texts: <color=#rrggbb>, <color=#rrggbbaa>, <color=red>, <size=30>, <b>, <i>, each with its closing tag,
// and <quad name=icon size=20 width=1 />, which keeps a place for a picture. What is no correct tag is text.
class TextGenerator {
public:
    void Generate(std::string_view text, const TextSettings& settings);

    // The last result. Before the first one, all of it is empty.

    // Four for every unit, top left, top right, bottom right, bottom left, also for blanks, line breaks and markup: those
    // that draw nothing have all four on the baseline, where the next glyph would start. Four more at the end are never
    // drawn. A glyph reaches from where it starts to the next one, and over the whole height of its font, whatever its
    // shape: so a unit whose top lies below the bottom of the first one of a line is on a later line.
    const std::vector<Vertex>& Vertices() const { return m_Vertices; }
    // What the texture pairs refer to. Stays in use as long as this result does.
    Texture2D* GlyphTexture() const { return m_GlyphTexture.Get(); }

    // Units up to the first line that was cut off; all of them when none was.
    int VisibleCount() const { return m_VisibleCount; }

    struct Line {
        int Start;           // its first unit
        float Top, Bottom;
    };
    const std::vector<Line>& Lines() const { return m_Lines; }
    int LineCount() const { return static_cast<int>(m_Lines.size()); }
    // Where the caret stands before each visible unit, and after the last one.
    const std::vector<float>& CaretPositions() const { return m_Carets; }

    // The size of a rectangle that shows everything, in pixels. Neither changes the last result nor looks at the extents'
    // height, best fit or cutting off. The width is that without wrapping; the height is that at the extents' width.
    static float PreferredWidth(std::string_view text, const TextSettings& settings);
    static float PreferredHeight(std::string_view text, const TextSettings& settings);

private:
    std::vector<Vertex> m_Vertices;
    Use<Texture2D> m_GlyphTexture;
    int m_VisibleCount = 0;
    std::vector<Line> m_Lines;
    std::vector<float> m_Carets;
};
