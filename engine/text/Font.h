#pragma once

#include "engine/object/Asset.h"
#include "engine/script/Event.h"

#include <memory>
#include <string>

class GlyphPicture;
template <class T> class Class;

enum class FontStyle : int { Normal = 0, Bold = 1, Italic = 2, BoldAndItalic = 3 };

// The shapes of characters: a TrueType or OpenType file, taken into a pack as it is.
//
// Draws its glyphs into one texture, each when it is first shown at a size. Texts have the same size in every run, with
// and without a display.
class Font final : public Asset {
public:
    Font();
    // Takes the bytes of a font file; without any, the font looks like the default one. Throws FormatError when they are no
    // font with outlines.
    explicit Font(std::string file);
    ~Font() override;

    // The font of new texts: "Font/Default" of the built-in resources, or else the system's fonts for Latin, Chinese, Korean
    // and Thai characters.
    static Font* Default();

    bool HasGlyph(char32_t character);

    // Raised when a font has a new glyph texture: texts that show the old one should be made anew. The old one keeps
    // its glyphs until no text shows it any more.
    static Event<Font*>& TextureRebuilt();

private:
    friend class TextGenerator;
    friend class TextLayout;

    static const Class<Font> s_Class;

    class Face;
    class Shapes;

    Shapes& GetShapes();
    void TakeFile();
    Face& GetFace(float pixelSize, FontStyle style);
    GlyphPicture& Picture();
    void TellOfNewTexture();

    std::string m_File;  // the bytes of the font file; empty: those of the default font
    Keep<Font> m_Shipped;
    std::unique_ptr<Shapes> m_Shapes;
    int m_KnownTexture = 0;
};
