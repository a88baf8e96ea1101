#pragma once

#include "engine/draw/Texture2D.h"
#include "engine/draw/Vertex.h"
#include "engine/text/TextSettings.h"

#include <memory>
#include <span>
#include <string_view>
#include <vector>

class TextLayout;

// Lays texts out: turns them into lines and glyphs.
//
// A unit is a UTF-16 code unit of the text. Positions are in pixels, y up, from the pivot of the rectangle.
// Markup of rich texts: <color=#rrggbb>, <color=#rrggbbaa>, <color=red>, <size=30>, <b>, <i>, each with its closing tag,
// and <quad name=icon size=20 width=1 />, which keeps a place free for a picture. Incorrect tags are shown as text.
class TextGenerator {
public:
    TextGenerator();
    ~TextGenerator();

    void Generate(std::string_view text, const TextSettings& settings);

    // From here to CaretPositions, all functions return results of the last Generate. Before the first one, these are empty.

    // Four vertices for each of the first VisibleCount units: top left, top right, bottom right, bottom left. For units that
    // draw nothing, such as blanks, line breaks and markup, all four are on the baseline, where the unit starts. Four more at
    // the end are never drawn. Except for marks on letters, a glyph's box reaches at least to the next glyph's start. It
    // is at least as high as its font, whatever its shape: so a unit whose top lies below the bottom of a line's first one is
    // on a later line.
    const std::vector<Vertex>& Vertices();
    // Writes the same vertices into a caller's array of default ones. It must have as many as Vertices returns, or four
    // fewer: then the last four are left out.
    void FillVertices(std::span<Vertex> vertices);
    // The texture that Uv[0] of the vertices refers to. Vertices or FillVertices has to be called first. The texture lives until
    // the vertices are made the next time.
    Texture2D* GlyphTexture() const { return m_GlyphTexture.Get(); }

    // The number of units before the first line that was cut off; all of them when none was.
    int VisibleCount() const { return m_VisibleCount; }

    struct Line {
        int Start;  // its first unit
        float Top, Baseline, Bottom;
    };
    const std::vector<Line>& Lines() const { return m_Lines; }
    int LineCount() const { return static_cast<int>(m_Lines.size()); }
    // The caret's x before each visible unit, and after the last one.
    const std::vector<float>& CaretPositions() const { return m_Carets; }

    // The size in pixels that the whole text needs: the width without any wrapping, the height with the wrapping that the
    // settings ask for. BestFit is ignored.
    static float PreferredWidth(std::string_view text, const TextSettings& settings);
    static float PreferredHeight(std::string_view text, const TextSettings& settings);

private:
    void LayOut(std::string_view text, const TextSettings& settings);
    void DrawShapes(Font& font);

    std::unique_ptr<TextLayout> m_Layout;
    Ref<Font> m_Font;
    std::vector<Line> m_Lines;
    std::vector<float> m_Carets;
    int m_VisibleCount = 0;

    // Only made on request: many texts are only measured.
    std::vector<Vertex> m_Vertices;
    bool m_VerticesAreStale = false;
    Keep<Texture2D> m_GlyphTexture;
};
