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
// All indices and counts are in UTF-16 units. Everything it gives is in pixels, y up, from the pivot of the rectangle.
// Markup of rich texts: <color=#rrggbb>, <color=#rrggbbaa>, <color=red>, <size=30>, <b>, <i>, each with its closing tag,
// and <quad name=icon size=20 width=1 />, which keeps a place for a picture. What is no correct tag is text.
class TextGenerator {
public:
    TextGenerator();
    ~TextGenerator();

    void Generate(std::string_view text, const TextSettings& settings);

    // The last result. Before the first one, all of it is empty.

    // Four for every unit, top left, top right, bottom right, bottom left, also for blanks, line breaks and markup: those
    // that draw nothing have all four on the baseline, where the next glyph would start. Four more at the end are never
    // drawn. A glyph reaches from where it starts to the next one, and over the whole height of its font, whatever its
    // shape: so a unit whose top lies below the bottom of the first one of a line is on a later line.
    const std::vector<Vertex>& Vertices();
    // The same for callers that keep and change them, into new vertices: as many, or without the last four.
    void FillVertices(std::span<Vertex> vertices);
    // What the first texture pairs refer to. Lives as long as this result is the last one.
    Texture2D* GlyphTexture() const { return m_GlyphTexture.Get(); }

    // Units up to the first line that was cut off; all of them when none was.
    int VisibleCount() const { return m_VisibleCount; }

    struct Line {
        int Start;  // its first unit
        float Top, Baseline, Bottom;
    };
    const std::vector<Line>& Lines() const { return m_Lines; }
    int LineCount() const { return static_cast<int>(m_Lines.size()); }
    // Where the caret stands before each visible unit, and after the last one.
    const std::vector<float>& CaretPositions() const { return m_Carets; }

    // The size of a rectangle that shows everything, in pixels: the width without any wrapping, the height at the extents'
    // width. Best fit plays no part.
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

    // Made when somebody asks: many texts are only measured.
    std::vector<Vertex> m_Vertices;
    bool m_VerticesAreStale = false;
    Keep<Texture2D> m_GlyphTexture;
};
