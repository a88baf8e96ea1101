/*
 * Turns a text and its settings into lines, carets and the vertices of its glyphs. Generate lays
 * the text out, aligns it to its rectangle and keeps the results. Vertices builds boxes from them
 * when it is first asked afterwards, and only then are missing glyphs drawn into the font's
 * texture. Carets and boxes follow the order of the layout's units, with one more at the end. The
 * preferred sizes come from a separate layout and leave these results alone.
 */
#include "engine/text/TextGenerator.h"

#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphPicture.h"
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>

namespace {

using Kind = TextLayout::Kind;

// Infinite and NaN sizes become 0, so that they can't spread into the positions.
float Finite(float value) { return std::isfinite(value) ? value : 0; }

float WidthToFill(const TextSettings& settings) {
    return settings.Sideways == HorizontalOverflow::Wrap ? Finite(settings.Extents.x * settings.Scale) : TextLayout::Unlimited;
}

}  // namespace

TextGenerator::TextGenerator() = default;
TextGenerator::~TextGenerator() = default;

void TextGenerator::Generate(std::string_view text, const TextSettings& settings) {
    if (!m_Layout)
        m_Layout = std::make_unique<TextLayout>();
    m_Font = settings.UsedFont ? settings.UsedFont : Font::Default();
    // The caller's settings may name no font; this copy has the one that is used.
    TextSettings sound = settings;
    sound.UsedFont = m_Font;
    LayOut(text, sound);

    // `corner` is the point of the rectangle to which the text is aligned: a corner, the middle of a side or the centre. All
    // lines and glyphs are whole pixels away from it.
    const int column = static_cast<int>(settings.Alignment) % 3, row = static_cast<int>(settings.Alignment) / 3;
    // For example, alignment 5 is column 2 and row 1, the middle of the right side: with a size of
    // 100 by 40 and a pivot of 0.5 by 0.5, the corner is at (50, 0).
    const Vector2 size{Finite(settings.Extents.x * settings.Scale), Finite(settings.Extents.y * settings.Scale)};
    const Vector2 corner{
        (static_cast<float>(column) / 2 - settings.Pivot.x) * size.x, (1 - static_cast<float>(row) / 2 - settings.Pivot.y) * size.y};

    // Truncating drops whole lines, from the first one that makes the text too high. That can be
    // all of them.
    std::size_t lineCount = m_Layout->Lines.size();
    if (settings.Downwards == VerticalOverflow::Truncate)
        for (lineCount = 0; lineCount < m_Layout->Lines.size(); ++lineCount)
            if (static_cast<float>(m_Layout->Height(lineCount + 1)) > size.y + TextLayout::Tolerance)
                break;
    const int height = m_Layout->Height(lineCount);
    // y grows upwards, so a text in the bottom row starts its whole height above the corner. Half
    // a height is rounded up to stay on whole pixels: 21 gives 11.
    const float top = corner.y + static_cast<float>(row == 0 ? 0 : row == 1 ? (height + 1) / 2 : height);

    m_VisibleCount = lineCount > 0 ? m_Layout->Lines[lineCount - 1].End : 0;
    m_Lines.clear();
    m_Carets.resize(m_VisibleCount + 1);
    for (std::size_t i = 0; i < std::max<std::size_t>(lineCount, 1); ++i) {
        const TextLayout::Line& line = m_Layout->Lines[i];
        const float baseline = top - static_cast<float>(m_Layout->Lines[0].Ascent + line.Baseline);
        m_Lines.push_back({line.Start, baseline + static_cast<float>(line.Ascent), baseline, baseline - static_cast<float>(line.Descent)});
        const float x = corner.x - (column == 0 ? 0 : column == 1 ? std::floor(line.Width / 2) : line.Width);
        for (int unit = line.Start; unit < std::min(line.End, m_VisibleCount); ++unit)
            m_Carets[unit] = m_Layout->Pens[unit] + x;
        // Each line overwrites the end caret, so it finally stands where the last line ends.
        m_Carets[m_VisibleCount] = (lineCount > 0 ? line.Reach : 0) + x;
    }
    m_VerticesAreStale = true;
}

// Best fit is a binary search for the largest size that fits, which relies on every smaller size
// fitting, too. `tooLarge` starts one above the maximum, so that the maximum itself can be chosen.
// The minimum is used even when it doesn't fit.
void TextGenerator::LayOut(std::string_view text, const TextSettings& settings) {
    const float width = WidthToFill(settings);
    if (!settings.BestFit)
        return m_Layout->Make(text, settings, settings.FontSize, width);
    const Vector2 size = settings.Extents * settings.Scale;
    constexpr int Largest = 2000;
    int fits = Math::Clamp(settings.BestFitMin, 1, Largest), tooLarge = Math::Clamp(settings.BestFitMax, fits, Largest) + 1;
    int made = 0;
    // m_Layout has to end up with the chosen size, so that is made again if another was tried
    // after it. Between 10 and 12, 11 is tried first; if that is too large, 10 is made and ends
    // the search.
    while (tooLarge - fits > 1 || made != fits) {
        made = tooLarge - fits > 1 ? fits + (tooLarge - fits) / 2 : fits;
        m_Layout->Make(text, settings, made, width);
        const bool isFine = m_Layout->SeenWidth() <= size.x + TextLayout::Tolerance &&
                            static_cast<float>(m_Layout->Height()) <= size.y + TextLayout::Tolerance;
        (isFine || made == fits ? fits : tooLarge) = made;
    }
}

// Vertices

const std::vector<Vertex>& TextGenerator::Vertices() {
    if (std::exchange(m_VerticesAreStale, false)) {
        // Four vertices for each visible unit and four for the closing box: 3 units give 16.
        // Without a font, they all keep these default values.
        m_Vertices.assign(4 * (std::size_t(m_VisibleCount) + 1), {});
        FillVertices(m_Vertices);
    }
    return m_Vertices;
}

void TextGenerator::FillVertices(std::span<Vertex> vertices) {
    if (!m_Font)  // destroyed since Generate, with the glyphs that m_Layout points to
        return;
    Font& font = *m_Font;
    // Has to come before the texture, its size and the round are read: drawing can replace the
    // texture by a larger one or start a new round.
    DrawShapes(font);
    m_GlyphTexture = font.Picture().GetTexture();
    const std::uint16_t round = font.Picture().Round();
    const float texelWidth = 1 / static_cast<float>(m_GlyphTexture->Width());
    const float texelHeight = 1 / static_cast<float>(m_GlyphTexture->Height());

    Vertex* corner = vertices.data();
    const auto add = [&corner](float x, float y, Color32 color, float u, float v) {
        corner->Position = {x, y, 0};
        corner->Color = color;
        corner->Uv[0] = {u, v};
        ++corner;
    };
    // Adds the corners clockwise from the upper left one.
    const auto addBox = [&add](float left, float bottom, float width, float height, Color32 color, const Rect& part) {
        add(left, bottom + height, color, part.x, part.Top());
        add(left + width, bottom + height, color, part.Right(), part.Top());
        add(left + width, bottom, color, part.Right(), part.y);
        add(left, bottom, color, part.x, part.y);
    };
    for (std::size_t i = 0; i < m_Lines.size(); ++i) {
        const float baseline = m_Lines[i].Baseline;
        const int end = i + 1 < m_Lines.size() ? m_Lines[i + 1].Start : m_VisibleCount;
        for (int place = m_Lines[i].Start; place < end; ++place) {
            const TextLayout::Unit& unit = m_Layout->Units[place];
            const TextLayout::Look& look = m_Layout->Looks[unit.Look];
            const float x = m_Carets[place];
            // A glyph from another round has lost its place in the texture and gets an empty box
            // below.
            if (unit.Shape && unit.Shape->Width > 0 && unit.Shape->Round == round) {
                const Font::Face& face = *look.Face;
                const float width = unit.Shape->Width, height = static_cast<float>(face.Ascent + face.Descent + unit.Shape->Above);
                // The box is in pixels, its part of the texture in texels: at 0.5 texels per
                // pixel, a width of 100 takes 50 texels, which is 50/512 of a texture 512 wide.
                addBox(x - unit.Shape->Before, baseline - static_cast<float>(face.Descent), width, height, look.Color,
                       {unit.Shape->X * texelWidth, unit.Shape->Y * texelHeight, width * face.TexelsPerPixel * texelWidth,
                        height * face.TexelsPerPixel * texelHeight});
            } else if (unit.What == Kind::Picture) {
                // For a picture, Character is an index into Pictures.
                const TextLayout::Picture& picture = m_Layout->Pictures[unit.Character];
                addBox(x, baseline, picture.Width, picture.Height, look.Color, {});
            } else {
                // Units with nothing to show still get a box, so that the vertices stay in step
                // with the units.
                addBox(x, baseline, 0, 0, look.Color, {});
            }
        }
    }
    if (corner != vertices.data() + vertices.size())
        addBox(m_Carets.back(), m_Lines.back().Baseline, 0, 0, m_Layout->Looks[0].Color, {});
    font.TellOfNewTexture();
}

void TextGenerator::DrawShapes(Font& font) {
    GlyphPicture& picture = font.Picture();
    picture.GetTexture();  // starts a new round if scripts have changed the texture
    // When the picture gets full and starts again empty, this text's glyphs that were in it have to be drawn again. If it
    // gets full in this second attempt, too, the glyphs that it loses then stay invisible.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const std::uint16_t round = picture.Round();
        for (int place = 0; place < m_VisibleCount; ++place) {
            const TextLayout::Unit& unit = m_Layout->Units[place];
            // The picture's round is read anew for each unit, as Draw can start another. Draw also
            // sets Round for glyphs with nothing to see, so they aren't tried again in the same
            // round.
            if (unit.Shape && unit.Shape->Round != picture.Round())
                m_Layout->Looks[unit.Look].Face->Draw(unit.Character, *unit.Shape);
        }
        // With the round unchanged, no glyph drawn earlier in this pass was lost.
        if (picture.Round() == round)
            return;
    }
}

// Sizes

namespace {

// All calls share one layout, so the result is valid only until the next call, and calls must not
// overlap. The text is measured at FontSize, even when BestFit is set.
const TextLayout& Measured(std::string_view text, TextSettings settings, float width) {
    static TextLayout layout;
    if (!settings.UsedFont)
        settings.UsedFont = Font::Default();
    layout.Make(text, settings, settings.FontSize, width);
    return layout;
}

}  // namespace

// Measures without a width limit, whatever Sideways says.
float TextGenerator::PreferredWidth(std::string_view text, const TextSettings& settings) {
    return Measured(text, settings, TextLayout::Unlimited).Width();
}

// With Wrap, the height depends on Extents.x, which therefore has to be set before.
float TextGenerator::PreferredHeight(std::string_view text, const TextSettings& settings) {
    return static_cast<float>(Measured(text, settings, WidthToFill(settings)).Height());
}

const Class<TextAlignment> s_AlignmentClass("TextAlignment");
const Class<HorizontalOverflow> s_SidewaysClass("HorizontalOverflow");
const Class<VerticalOverflow> s_DownwardsClass("VerticalOverflow");
