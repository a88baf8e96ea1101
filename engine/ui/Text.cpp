#include "engine/ui/Text.h"

#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/VertexBuffer.h"

#include <algorithm>
#include <span>
#include <utility>

Text::Text() : m_Font(Font::Default()) { [[maybe_unused]] static const bool follows = (Font::TextureRebuilt().Add(&FollowFont), true); }

// State

void Text::SetText(std::string text) {
    if (text == m_Text)
        return;
    m_Text = std::move(text);
    SetVerticesDirty();
    SetLayoutDirty();
}

void Text::SetFont(Font* font) {
    if (m_Font.Get() == font)
        return;
    m_Font = font;
    SetAllDirty();
}

void Text::SetFontSize(int size) { Set(m_FontSize, size); }
void Text::SetStyle(FontStyle style) { Set(m_FontStyle, style); }
void Text::SetAlignment(TextAlignment alignment) { Set(m_Alignment, alignment); }
void Text::SetLineSpacing(float spacing) { Set(m_LineSpacing, spacing); }
void Text::SetRichText(bool on) { Set(m_RichText, on); }
void Text::SetSideways(HorizontalOverflow mode) { Set(m_HorizontalOverflow, mode); }
void Text::SetDownwards(VerticalOverflow mode) { Set(m_VerticalOverflow, mode); }
void Text::SetBestFit(bool on) { Set(m_BestFit, on); }
void Text::SetBestFitMin(int size) { Set(m_BestFitMin, size); }
void Text::SetBestFitMax(int size) { Set(m_BestFitMax, size); }

// Sizes

float Text::PixelsPerUnit() const {
    const Canvas* canvas = GetCanvas();
    return canvas ? canvas->ScaleFactor() : 1;
}

TextSettings Text::SettingsFor(Vector2 extents) const {
    return {
        .UsedFont = m_Font,
        .FontSize = m_FontSize,
        .Style = m_FontStyle,
        .TextColor = m_Color,
        .Alignment = m_Alignment,
        .LineSpacing = m_LineSpacing,
        .RichText = m_RichText,
        .Sideways = m_HorizontalOverflow,
        .Downwards = m_VerticalOverflow,
        .BestFit = m_BestFit,
        .BestFitMin = m_BestFitMin,
        .BestFitMax = m_BestFitMax,
        .Extents = extents,
        .Pivot = GetRectTransform().Pivot(),
        .Scale = PixelsPerUnit(),
    };
}

float Text::PreferredWidth() { return WidthOf(m_Text); }
float Text::PreferredHeight() { return HeightOf(m_Text); }

float Text::WidthOf(std::string_view text) const { return TextGenerator::PreferredWidth(text, SettingsFor({})) / PixelsPerUnit(); }

float Text::HeightOf(std::string_view text) const {
    return TextGenerator::PreferredHeight(text, SettingsFor({GetRectTransform().Size().x, 0})) / PixelsPerUnit();
}

// Mesh

void Text::FillWith(VertexBuffer& mesh, std::string_view text) {
    if (!m_Font)
        return;
    const Filling filling(*this);
    m_Generator.Generate(text, SettingsFor(GetRectTransform().Size()));
    AddGlyphs(mesh);
}

void Text::AddGlyphs(VertexBuffer& mesh) {
    const float unitsPerPixel = 1 / PixelsPerUnit();
    const Vector2 offset = PixelOffset();
    mesh.Clear();
    const std::span<Vertex> vertices = mesh.AddQuads(m_Generator.VisibleCount());
    m_Generator.FillVertices(vertices);
    for (Vertex& vertex : vertices)
        vertex.Position = vertex.Position * unitsPerPixel + offset;
}

namespace {

// A vertex on the edge between a glyph's lower corner and the upper one.
Vertex Between(const Vertex& low, const Vertex& high, float part) {
    Vertex vertex = low;
    vertex.Position += (high.Position - low.Position) * part;
    vertex.Uv[0] += (high.Uv[0] - low.Uv[0]) * part;
    return vertex;
}

// Finds empty rows in the texture with a font's glyphs.
class GlyphRows {
public:
    explicit GlyphRows(const Texture2D& picture)
        : m_Pixels(picture.Pixels().data()), m_Width(picture.Width()), m_Height(picture.Height()) {}

    // Returns where the rows with visible pixels begin and end in a part of the texture, as fractions of that part's height.
    // Includes one more row at each end, since texture filtering mixes neighbours.
    std::pair<float, float> Filled(Vector2 low, Vector2 high) const {
        if (!(low.x >= 0 && low.y >= 0 && high.x <= 1 && high.y <= 1))
            return {0, 1};
        const int left = Nearest(low.x, m_Width), right = Nearest(high.x, m_Width);
        const int bottom = Nearest(low.y, m_Height), top = Nearest(high.y, m_Height);
        if (left >= right || bottom >= top)
            return {0, 1};
        int first = bottom, last = top;
        while (first < last && IsEmpty(first, left, right))
            ++first;
        while (first < last && IsEmpty(last - 1, left, right))
            --last;
        const float rows = static_cast<float>(top - bottom);
        return {static_cast<float>(std::max(first - 1 - bottom, 0)) / rows, static_cast<float>(std::min(last + 1, top) - bottom) / rows};
    }

private:
    static int Nearest(float part, int length) { return static_cast<int>(part * static_cast<float>(length) + 0.5f); }
    bool IsEmpty(int row, int left, int right) const {
        const Color32* const line = m_Pixels + std::size_t(row) * m_Width;
        std::uint8_t seen = 0;
        for (int column = left; column < right; ++column)
            seen |= line[column].a;
        return seen == 0;
    }

    const Color32* const m_Pixels;
    const int m_Width, m_Height;
};

}  // namespace

// Cuts off the empty rows of each glyph's quad. FillMesh makes the quads as high as the font, since derived classes such as
// EmojiText rely on that, but most glyphs fill only half of the height. Does nothing if a material was set: it may show
// something in these rows.
void Text::TrimMesh(VertexBuffer& mesh) const {
    const Texture2D* picture = m_Generator.GlyphTexture();
    if (!picture || m_Material || mesh.TriangleCount() * 2 != mesh.VertexCount())
        return;
    const GlyphRows rows(*picture);
    const std::span<Vertex> vertices = mesh.Vertices();
    for (std::size_t i = 0; i + 4 <= vertices.size(); i += 4) {
        Vertex &topLeft = vertices[i], &topRight = vertices[i + 1], &right = vertices[i + 2], &left = vertices[i + 3];
        const Vector2 low = left.Uv[0], high = topRight.Uv[0];
        if (!(topLeft.Uv[0] == Vector2{low.x, high.y} && right.Uv[0] == Vector2{high.x, low.y}) || low.y >= high.y ||
            topLeft.Color != left.Color || topRight.Color != right.Color)
            continue;  // no upright quad, or changed by an effect
        const auto [first, last] = rows.Filled(low, high);
        for (const auto& [bottom, top] : {std::pair(&left, &topLeft), std::pair(&right, &topRight)}) {
            const Vertex whole = *bottom;
            *bottom = Between(whole, *top, first);
            *top = Between(whole, *top, last);
        }
    }
}

Vector2 Text::AlignmentPoint() const {
    const Rect& rect = GetRectTransform().GetRect();
    const int place = static_cast<int>(m_Alignment);
    return rect.Position() + Scale({static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2}, rect.Size());
}

Vector2 Text::PixelOffset() const { return PixelAdjustedPoint(AlignmentPoint()) - AlignmentPoint(); }

Text::Filling::Filling(Text& text) : m_Text(text) {
    text.DrawOnWholePixels(text.AlignmentPoint() + text.PixelOffset());
    text.m_IsFilling = true;
}

Text::Filling::~Filling() {
    m_Text.m_IsFilling = false;
    if (m_Text.MainTexture() == m_Text.m_Glyphs.Get())
        return;
    m_Text.m_Glyphs = m_Text.MainTexture();
    m_Text.SetMaterialDirty();
}

// Makes all texts of a font anew when its glyphs have moved to a new texture. The old one stays as long as a text shows
// it, so no text would be wrong without this; but two textures cost memory and draw calls.
void Text::FollowFont(const Font* font) {
    for (Component* component : SceneObject::FindComponents(Class<Text>::Info())) {
        auto& text = static_cast<Text&>(*component);
        if (text.m_Font.Get() != font || text.m_IsFilling)
            continue;
        try {
            text.SetVerticesDirty();
        } catch (...) {
            Lifecycle::ReportError(text, "SetVerticesDirty");
        }
    }
}

const Class<Text> Text::s_Class("Text", [](Builder<Text>& c) {
    c.Base<MaskableGraphic>();
    c.Field("Text", &Text::m_Text, &Text::SetText);
    c.Field("Font", &Text::m_Font, &Text::SetFont);
    c.Field("FontSize", &Text::m_FontSize, &Text::SetFontSize);
    c.Field("Style", &Text::m_FontStyle, &Text::SetStyle);
    c.Field("Alignment", &Text::m_Alignment, &Text::SetAlignment);
    c.Field("LineSpacing", &Text::m_LineSpacing, &Text::SetLineSpacing);
    c.Field("RichText", &Text::m_RichText, &Text::SetRichText);
    c.Field("Sideways", &Text::m_HorizontalOverflow, &Text::SetSideways);  // what becomes of lines that are too long
    c.Field("Downwards", &Text::m_VerticalOverflow, &Text::SetDownwards);  // what becomes of lines that don't fit into the height
    c.Field("BestFit", &Text::m_BestFit, &Text::SetBestFit);
    c.Field("BestFitMin", &Text::m_BestFitMin, &Text::SetBestFitMin);
    c.Field("BestFitMax", &Text::m_BestFitMax, &Text::SetBestFitMax);
    c.Property("PreferredWidth", &Text::PreferredWidth);
    c.Property("PreferredHeight", &Text::PreferredHeight);
    c.Property("PixelsPerUnit", &Text::PixelsPerUnit);
});
