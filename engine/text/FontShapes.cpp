#include "engine/text/FontShapes.h"

#include "engine/base/Errors.h"
#include "engine/text/ThaiShapes.h"

#include <stdexcept>

namespace {

// For what a font lacks, the first one that has it. May be missing.
constexpr struct {
    const char* Path;
    float Scale;
} SpareFonts[] = {
    {"/usr/share/fonts/truetype/tlwg/Loma.ttf", 0.88f},          // Thai: smaller, so that marks on marks stay within the line
    {"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 0.98f},  // signs, such as those of currencies: as high as digits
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
    Check(FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(file.data()), static_cast<FT_Long>(file.size()), 0,
                             &Opened));
}

Font::Shapes::Shapes(const char* path) { Check(FT_New_Face(Library(), path, 0, &Opened)); }

Font::Shapes::~Shapes() {
    FT_Done_Face(Opened);
    for (const auto& [spare, scale] : m_Spares)
        FT_Done_Face(spare);
}

Font::Shapes::Place Font::Shapes::FindSpare(char32_t character) {
    if (character >= ThaiShapes::First && character <= ThaiShapes::Last) {
        const Place letter = Find(U'ก');
        return {letter.In, letter.Index ? FT_Get_Char_Index(letter.In, ThaiShapes::InFonts + character - ThaiShapes::First) : 0, letter.Scale};
    }
    if (!std::exchange(m_HasLookedForSpares, true))
        for (const auto& [path, scale] : SpareFonts)
            if (FT_Face spare = nullptr; FT_New_Face(Library(), path, 0, &spare) == 0)
                m_Spares.emplace_back(spare, scale);
    for (const auto& [spare, scale] : m_Spares)
        if (const FT_UInt index = FT_Get_Char_Index(spare, character))
            return {spare, index, scale};
    return {Opened, 0};
}

void Font::Shapes::Check(FT_Error error) {
    if (error == 0 && FT_IS_SCALABLE(Opened) && Opened->units_per_EM > 0 && Opened->num_glyphs > 0)
        return;
    if (error == 0)
        FT_Done_Face(Opened);
    throw FormatError("This is no font with outlines, or it is damaged.");
}
