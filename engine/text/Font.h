#pragma once

#include "engine/draw/Texture2D.h"
#include "engine/object/Asset.h"
#include "engine/object/Class.h"
#include "engine/script/Event.h"

#include <cstdint>
#include <memory>
#include <string>

enum class FontStyle : int { Normal = 0, Bold = 1, Italic = 2, BoldAndItalic = 3 };

// The shapes of characters: a TrueType or OpenType file, taken into a pack as it is.
//
// Shapes are drawn into one picture, each when it is first shown at a size. All numbers are the same in every run, with
// and without a display.
class Font final : public Asset {
public:
    Font();
    // Throws FormatError when the bytes are no font.
    explicit Font(std::string file);

    // With Latin and Chinese characters. New texts have it.
    static Font* Default();

    bool HasGlyph(char32_t character);

    // Raised when the picture has made room: texts that show the old one should be made anew. The old one stays as it is
    // until nobody shows it any more.
    static Event<Font*> OnTextureRebuilt;

    // --- For the text generator ---

    // How characters look at one size and in one style. Lengths are pixels.
    class Face;
    Face& GetFace(float pixelSize, FontStyle style);
    Texture2D* GlyphTexture();

private:
    ~Font() override;
    static const Class<Font> s_Class;

    class Shapes;
    Shapes& GetShapes();

    std::string m_File;  // none: the default font's
    std::unique_ptr<Shapes> m_Shapes;
};
