#include "engine/text/FontShapes.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/text/NarrowSigns.h"
#include "engine/text/ThaiShapes.h"

#include FT_ADVANCES_H

#include <stdexcept>

namespace {

// Whether a character can be shown by its own glyph, whatever its neighbours are, and from left to right: Latin, Greek,
// Cyrillic, Armenian and Georgian letters, and signs.
bool StandsByItself(char32_t c) { return c < 0x590 || (c >= 0x10A0 && c < 0x1100) || (c >= 0x1E00 && c < 0x2C00); }

// Fonts for characters that the used font lacks, each with those that it can show well. They may not be installed.
constexpr struct {
    const char* Path;
    float Scale;
    bool (*Shows)(char32_t);
} SpareFonts[] = {
    // As high as the default font's letters and digits
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0.98f, StandsByItself},
    // Thai: smaller, so that marks on marks rise only a little above the line
    {"/usr/share/fonts/truetype/tlwg/Loma.ttf", 0.88f, [](char32_t) { return true; }},
};

}  // namespace

FT_Library Font::Shapes::Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0)
            throw std::runtime_error("The font library can't start.");
        return made;
    }();
    return library;
}

Font::Shapes::Shapes(const std::string& file) {
    Check(FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(file.data()), static_cast<FT_Long>(file.size()), 0, &Opened));
}

Font::Shapes::Shapes(const char* path) {
    if (!Files::Exists(path))
        throw FileNotFound(std::string("The font ") + path + " is missing.", path);
    Check(FT_New_Face(Library(), path, 0, &Opened), path);
}

Font::Shapes::~Shapes() {
    FT_Done_Face(Opened);
    for (const FT_Face spare : m_Spares)
        if (spare)
            FT_Done_Face(spare);
}

namespace {

int CountContours(FT_Face font, FT_UInt index) {
    return FT_Load_Glyph(font, index, FT_LOAD_NO_SCALE) == 0 ? font->glyph->outline.n_contours : 0;
}

bool IsFraction(char32_t c) { return (c >= 0xBC && c <= 0xBE) || (c >= 0x2150 && c <= 0x215E); }

}  // namespace

// For some letters and signs, such as those of Pinyin, a font may have an empty glyph, and for a fraction only a part of it. Then
// a spare font with a more complete one is used. Chinese characters aren't checked, as loading each of them would take too long.
Font::Shapes::Place Font::Shapes::Find(char32_t character) {
    const FT_UInt own = FT_Get_Char_Index(Opened, character);
    if (own == 0)
        return FindSpare(character);
    if (character < 0xA1 || character >= 0x2C00)
        return {Opened, own};
    const int contours = CountContours(Opened, own);
    if (contours > 0 && !IsFraction(character))
        return {Opened, own};
    const Place spare = FindSpare(character);
    return spare.Index && CountContours(spare.In, spare.Index) > contours ? spare : Place{Opened, own};
}

Font::Shapes::Place Font::Shapes::FindSpare(char32_t character) {
    if (character >= ThaiShapes::First && character <= ThaiShapes::Last) {
        const Place letter = Find(U'ก');
        return {
            letter.In, letter.Index ? FT_Get_Char_Index(letter.In, ThaiShapes::InFonts + character - ThaiShapes::First) : 0, letter.Scale};
    }
    if (!NarrowSigns::Includes(character))
        return FindInSpares(character);
    FT_Fixed width = 0;
    FT_Get_Advance(Opened, FT_Get_Char_Index(Opened, NarrowSigns::Apostrophe), FT_LOAD_NO_SCALE, &width);
    const bool isWide = width >= Opened->units_per_EM;
    return isWide ? FindInSpares(NarrowSigns::Signs[character - NarrowSigns::First]) : Place{Opened, 0};
}

Font::Shapes::Place Font::Shapes::FindInSpares(char32_t character) {
    if (m_Spares.empty())
        for (const auto& font : SpareFonts)
            if (FT_New_Face(Library(), font.Path, 0, &m_Spares.emplace_back()) != 0)
                m_Spares.back() = nullptr;
    for (std::size_t i = 0; i < m_Spares.size(); ++i) {
        const auto& font = SpareFonts[i];
        const bool isFor = m_Spares[i] && font.Shows(character);
        if (const FT_UInt index = isFor ? FT_Get_Char_Index(m_Spares[i], character) : 0)
            return {m_Spares[i], index, font.Scale};
    }
    return {Opened, 0};
}

void Font::Shapes::Check(FT_Error error, const std::string& font) {
    if (error == 0 && FT_IS_SCALABLE(Opened) && Opened->units_per_EM > 0 && Opened->num_glyphs > 0)
        return;
    if (error == 0)
        FT_Done_Face(Opened);
    throw FormatError(font + " is no font with outlines, or it is damaged.");
}
