#include "engine/text/FontFace.h"

#include "engine/text/FontShapes.h"
#include "engine/text/ThaiShapes.h"

#include FT_ADVANCES_H
#include FT_OUTLINE_H

#include <algorithm>

namespace {

// Larger characters are drawn at this size and stretched, so that a few of them don't fill the GlyphPicture.
constexpr float LargestDrawn = 128;

int Ceil64(FT_Pos value) { return static_cast<int>((value + 63) >> 6); }

bool IsInvisible(char32_t c) {
    return c < 32 || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) || (c >= 0x2028 && c <= 0x202E) ||
           (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}

bool LoadOutline(FT_Face font, FT_UInt index) {
    return FT_Load_Glyph(font, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) == 0 && font->glyph->format == FT_GLYPH_FORMAT_OUTLINE &&
           font->glyph->outline.n_points > 0;
}

FT_BBox BoxOf(const FT_Outline& outline) {
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    return box;
}

// Returns how much of each texel the outline covers, in rows from the bottom up; nothing when it can't be drawn.
std::vector<std::uint8_t> Fill(FT_Library library, FT_Outline& outline, int width, int height) {
    std::vector<std::uint8_t> opacity(std::size_t(width) * height);
    FT_Bitmap bitmap{};
    bitmap.rows = static_cast<unsigned>(height);
    bitmap.width = static_cast<unsigned>(width);
    bitmap.pitch = -width;
    bitmap.buffer = opacity.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    if (FT_Outline_Get_Bitmap(library, &outline, &bitmap) != 0)
        return {};
    return opacity;
}

}  // namespace

Font::Face::Face(Shapes& shapes, float pixelSize, FontStyle style)
    : TexelsPerPixel(std::min(1.0f, LargestDrawn / pixelSize)),
      m_Shapes(shapes),
      m_Size(pixelSize),
      m_Bold(style == FontStyle::Bold || style == FontStyle::BoldAndItalic),
      m_Italic(style == FontStyle::Italic || style == FontStyle::BoldAndItalic) {
    const FT_Face opened = shapes.Opened;
    // Clamps the font's measures: a damaged file may have any numbers there.
    const auto pixels = [&](int units) {
        return Math::Clamp(static_cast<float>(units) / static_cast<float>(opened->units_per_EM), 0.0f, 4.0f) * pixelSize;
    };
    Ascent = std::max(1, Math::CeilToInt(pixels(opened->ascender)));
    Descent = Math::CeilToInt(pixels(-opened->descender));
    LineGap = std::max(1, Math::RoundToInt(pixels(opened->height - opened->ascender + opened->descender)));
}

Font::Face::Glyph& Font::Face::MeasureNew(char32_t character) {
    const std::size_t page = character / PageSize;
    if (m_Pages.size() <= page)
        m_Pages.resize(page + 1);
    if (!m_Pages[page])
        m_Pages[page] = std::make_unique<Glyph[]>(PageSize);
    Glyph& glyph = m_Pages[page][character % PageSize];
    glyph.IsMeasured = true;
    if (character == '\t') {
        glyph.Advance = static_cast<std::int16_t>(4 * Measure(' ').Advance);
        return glyph;
    }
    if (IsInvisible(character))
        return glyph;
    const auto [opened, index, scale] = m_Shapes.Find(character);
    FT_Fixed units = 0;
    FT_Get_Advance(opened, index, FT_LOAD_NO_SCALE, &units);
    if (units == 0)
        return glyph;
    // A glyph that reaches to the left of its start, as J does, is drawn further right and needs more room. Chinese
    // characters, which are as wide as an em, hardly ever do so, and there are too many to load each of them.
    if (units < opened->units_per_EM && character != ThaiShapes::Am && FT_Load_Glyph(opened, index, FT_LOAD_NO_SCALE) == 0)
        units += std::max<FT_Pos>(-opened->glyph->metrics.horiBearingX, 0);
    const float ems = Math::Clamp(static_cast<float>(units) / static_cast<float>(opened->units_per_EM), 0.0f, 4.0f) * scale;
    glyph.Advance = static_cast<std::int16_t>(Math::RoundToInt(ems * m_Size + (m_Bold ? m_Size / 32 : 0)));
    return glyph;
}

bool Font::Face::Has(char32_t character) const { return m_Shapes.Find(character).Index != 0; }

// Returns the outline in this face's style, in 1/64 texels, moved up by the descent. Null when there is nothing to see.
// FreeType owns it, and the next glyph that is loaded replaces it.
FT_Outline* Font::Face::OutlineOf(char32_t character) const {
    const auto [opened, index, scale] = m_Shapes.Find(character);
    const float size = m_Size * TexelsPerPixel;
    FT_Set_Char_Size(opened, 0, Math::RoundToInt(size * scale * 64), 72, 72);
    FT_Pos vowelTop = 0;
    if (ThaiShapes::IsToneOverVowel(character) && Has(ThaiShapes::LowTone) && LoadOutline(opened, FT_Get_Char_Index(opened, U'ี')))
        vowelTop = BoxOf(opened->glyph->outline).yMax;
    if (!LoadOutline(opened, index))
        return nullptr;
    FT_Outline& outline = opened->glyph->outline;
    if (vowelTop > 0)  // a tone mark: raised where it would touch the vowel under it
        FT_Outline_Translate(&outline, 0, std::max<FT_Pos>(vowelTop + Math::RoundToInt(size * 64 / 32) - BoxOf(outline).yMin, 0));
    if (m_Bold)
        FT_Outline_Embolden(&outline, Math::RoundToInt(size * 64 / 28));
    FT_Outline_Translate(&outline, 0, TexelsBelow() * 64);
    if (m_Italic) {
        // Slants the glyph from the font's descent on, not from the baseline, so that no part of it moves to the left.
        const FT_Matrix lean{0x10000, 0x3333, 0, 0x10000};
        FT_Outline_Transform(&outline, &lean);
    }
    return &outline;
}

void Font::Face::Draw(char32_t character, Glyph& glyph) {
    glyph.Round = m_Shapes.Picture.Round();
    glyph.Width = 0;
    FT_Outline* const outline = character == '\t' || IsInvisible(character) ? nullptr : OutlineOf(character);
    if (!outline)
        return;
    const FT_BBox box = BoxOf(*outline);
    const FT_Pos before = std::max<FT_Pos>(-box.xMin, 0);
    FT_Outline_Translate(outline, before, 0);

    // Measures the area for the glyph, in texels. Parts of the outline outside of it are cut off.
    const int size = Math::CeilToInt(m_Size * TexelsPerPixel);
    const int advance = Math::CeilToInt(static_cast<float>(glyph.Advance) * TexelsPerPixel);
    const int width = Math::Clamp(std::max(advance, Ceil64(box.xMax + before)), 1, 4 * size);
    const int height = TexelsBelow() + Math::CeilToInt(static_cast<float>(Ascent) * TexelsPerPixel);
    const int above = Math::Clamp(Ceil64(box.yMax) - height, 0, size);
    const std::vector<std::uint8_t> opacity = Fill(Shapes::Library(), *outline, width, height + above);
    const auto place = opacity.empty() ? std::nullopt : m_Shapes.Picture.Add(width, height + above, opacity);
    if (!place)
        return;
    glyph.Round = m_Shapes.Picture.Round();
    glyph.X = static_cast<std::uint16_t>(place->X);
    glyph.Y = static_cast<std::uint16_t>(place->Y);
    glyph.Width = static_cast<std::int16_t>(Math::RoundToInt(static_cast<float>(width) / TexelsPerPixel));
    glyph.Above = static_cast<std::int16_t>(Math::RoundToInt(static_cast<float>(above) / TexelsPerPixel));
    if (glyph.Advance == 0 || character == ThaiShapes::Am)
        glyph.Before = static_cast<std::int16_t>(Math::RoundToInt(static_cast<float>(before) / 64 / TexelsPerPixel));
}
