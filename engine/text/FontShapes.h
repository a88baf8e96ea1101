#pragma once

#include "engine/text/FontFace.h"
#include "engine/text/GlyphPicture.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// An opened font file, with its faces and the picture of its glyphs. Internal to this folder.
class Font::Shapes {
public:
    // Opens a font from the bytes of its file. They aren't copied, and have to live as long as this.
    explicit Shapes(const std::string& file);
    explicit Shapes(const char* path);
    ~Shapes();

    // The FreeType instance for all fonts.
    static FT_Library Library();

    // The font file that has a character, and the glyph's index there. When no font has the character, the index is 0: the
    // sign for missing characters.
    struct Place {
        FT_Face In;
        FT_UInt Index;
        float Scale = 1;
    };
    Place Find(char32_t character);

    FT_Face Opened = nullptr;
    GlyphPicture Picture;
    std::map<std::pair<std::int32_t, FontStyle>, std::unique_ptr<Face>> Faces;

private:
    std::vector<FT_Face> m_Spares;  // opened when first needed, one for each of SpareFonts; null where that isn't installed

    Place FindSpare(char32_t character);
    Place FindInSpares(char32_t character);
    void Check(FT_Error error, const std::string& font = "This");
};
