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

// The opened file, and all that was made from it so far. Internal to this folder.
class Font::Shapes {
public:
    // The bytes have to stay where they are.
    explicit Shapes(const std::string& file);
    explicit Shapes(const char* path);
    ~Shapes();

    // What opened it.
    static FT_Library Library();

    // Where a character's shape is, and which one it is there; the first of the font itself stands for what nobody has.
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
    std::vector<FT_Face> m_Spares;  // once something is missing; none where there is no such font

    Place FindSpare(char32_t character);
    Place FindInSpares(char32_t character);
    void Check(FT_Error error);
};
