/*
 * Compares the layout of a long mixed text with the least work it needs from FreeType: finding the
 * glyph and the advance of each character. Both measurements read the same text, which is made
 * once. The engine's side produces vertices in each round, while the other side just reads numbers
 * from the font.
 */
#include "bench/Measure.h"

#include "engine/base/Utf16.h"
#include "engine/object/Class.h"
#include "engine/text/TextGenerator.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

#include <stdexcept>
#include <string>

namespace {

// 10,000 characters, half of them Chinese.
const std::string& LongText() {
    // Each round adds 26 Latin and 26 Chinese characters, so 200 rounds give 10,400, which are cut
    // to 10,000.
    static const std::string text = [] {
        std::string made;
        for (int i = 0; i < 200; ++i)
            made +=
                "The quick brown fox jumps "
                "精灵草原上的小石怪正在孵蛋，请不要打扰它们！欢迎来到";
        return Utf16::Substring(made, 0, 10'000);
    }();
    return text;
}

// Finds the lines, and makes the positions and vertices of the glyphs. The glyphs' pictures are only drawn in the first round.
void LayOut(benchmark::State& state) {
    ClassInfo::DescribeAll();
    TextGenerator generator;
    const TextSettings settings{.FontSize = 20, .Downwards = VerticalOverflow::Overflow, .Extents = {600, 800}};
    for (auto _ : state) {
        generator.Generate(LongText(), settings);
        benchmark::DoNotOptimize(generator.Vertices().data());
    }
}

void LookUpGlyphs(benchmark::State& state) {
    FT_Library library;
    FT_Face face;
    if (FT_Init_FreeType(&library) != 0 || FT_New_Face(library, "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", 0, &face) != 0)
        throw std::runtime_error("no font");
    // FreeType takes sizes in 1/64 of a point, and at 72 dots per inch a point is a pixel. So this
    // is 20 pixels, like the FontSize of the other side.
    FT_Set_Char_Size(face, 0, 20 * 64, 72, 72);
    const std::u16string text = Utf16::FromUtf8(LongText());
    for (auto _ : state)
        for (const char16_t character : text) {
            FT_Fixed advance;
            FT_Get_Advance(face, FT_Get_Char_Index(face, character), FT_LOAD_NO_HINTING, &advance);
            benchmark::DoNotOptimize(advance);
        }
    // Also frees the face that was opened with this library.
    FT_Done_FreeType(library);
}

const Ratio s_LayOut("Laying out 10,000 characters, to bare look-ups of their glyphs", 3, LayOut, LookUpGlyphs);

}  // namespace
