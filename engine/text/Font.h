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
// Shapes are drawn into one picture, each when it is first shown at a size. All lengths are the same in every run, with
// and without a display.
class Font final : public Asset {
public:
    Font();
    // Throws FormatError when the bytes are no font.
    explicit Font(std::string file);
    ~Font() override;

    // With Latin, Chinese, Korean and Thai characters; new texts have it. The game's own, "Font/Default" of the built-in resources, or
    // that of the system's font package.
    static Font* Default();

    bool HasGlyph(char32_t character);

    // Raised when the font has begun another picture: texts that show the old one should be made anew. The old one stays
    // as it is until nobody shows it any more.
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

    std::string m_File;  // none: the default font's
    Keep<Font> m_Shipped;
    std::unique_ptr<Shapes> m_Shapes;
    int m_KnownTexture = 0;
};
