#include "engine/text/FontShapes.h"

#include "engine/base/Errors.h"
#include "engine/text/ThaiShapes.h"

#include <stdexcept>

namespace {

// For what a font lacks, as far as each can show it well. May be missing.
constexpr struct {
    const char* Path;
    float Scale;
    char32_t First, Last;
} SpareFonts[] = {
    // Thai: smaller, so that marks on marks stay within the line
    {"/usr/share/fonts/truetype/tlwg/Loma.ttf", 0.88f, 0, 0x10FFFF},
    // Signs, such as those of currencies: as high as digits
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0.98f, 0x2000, 0x2BFF},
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

Font::Shapes::Shapes(const char* path) { Check(FT_New_Face(Library(), path, 0, &Opened)); }

Font::Shapes::~Shapes() {
    FT_Done_Face(Opened);
    for (const FT_Face spare : m_Spares)
        if (spare)
            FT_Done_Face(spare);
}

Font::Shapes::Place Font::Shapes::FindSpare(char32_t character) {
    if (character >= ThaiShapes::First && character <= ThaiShapes::Last) {
        const Place letter = Find(U'ก');
        return {
            letter.In, letter.Index ? FT_Get_Char_Index(letter.In, ThaiShapes::InFonts + character - ThaiShapes::First) : 0, letter.Scale};
    }
    if (m_Spares.empty())
        for (const auto& font : SpareFonts)
            if (FT_New_Face(Library(), font.Path, 0, &m_Spares.emplace_back()) != 0)
                m_Spares.back() = nullptr;
    for (std::size_t i = 0; i < m_Spares.size(); ++i) {
        const auto& font = SpareFonts[i];
        const bool isFor = m_Spares[i] && character >= font.First && character <= font.Last;
        if (const FT_UInt index = isFor ? FT_Get_Char_Index(m_Spares[i], character) : 0)
            return {m_Spares[i], index, font.Scale};
    }
    return {Opened, 0};
}

void Font::Shapes::Check(FT_Error error) {
    if (error == 0 && FT_IS_SCALABLE(Opened) && Opened->units_per_EM > 0 && Opened->num_glyphs > 0)
        return;
    if (error == 0)
        FT_Done_Face(Opened);
    throw FormatError("This is no font with outlines, or it is damaged.");
}
