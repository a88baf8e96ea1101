#include "engine/text/Font.h"

#include "engine/math/Math.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"
#include "engine/text/FontFace.h"
#include "engine/text/FontShapes.h"

#include <utility>

namespace {

// The default font where the built-in resources have none. It comes with the package fonts-wqy-microhei.
constexpr const char* PackageFont = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
constexpr int LargestSize = 2000;

}  // namespace

Font::Font() = default;
Font::Font(std::string file) : m_File(std::move(file)) { GetShapes(); }
Font::~Font() = default;

Font* Font::Default() {
    static BuiltIn<Font> standard([] {
        auto* const font = new Font;
        font->SetName("Default");
        return font;
    });
    return standard.Get();
}

Event<Font*>& Font::TextureRebuilt() {
    static Event<Font*> event;
    return event;
}

Font::Shapes& Font::GetShapes() {
    if (m_Shapes)
        return *m_Shapes;
    if (!m_File.empty())
        m_Shapes = std::make_unique<Shapes>(m_File);
    else if ((m_Shipped = Resources::Load<Font>("Font/Default")) && !m_Shipped->m_File.empty())
        m_Shapes = std::make_unique<Shapes>(m_Shipped->m_File);
    else
        m_Shapes = std::make_unique<Shapes>(PackageFont);
    return *m_Shapes;
}

bool Font::HasGlyph(char32_t character) { return GetShapes().Find(character).Index != 0; }

Font::Face& Font::GetFace(float pixelSize, FontStyle style) {
    Shapes& shapes = GetShapes();
    // FreeType counts sizes in 1/64 pixels.
    const std::int32_t size = Math::Clamp(Math::RoundToInt(pixelSize * 64), 64, 64 * LargestSize);
    std::unique_ptr<Face>& face = shapes.Faces[{size, style}];
    if (!face)
        face = std::make_unique<Face>(shapes, static_cast<float>(size) / 64, style);
    return *face;
}

GlyphPicture& Font::Picture() { return GetShapes().Picture; }

void Font::TellOfNewTexture() {
    const int texture = Picture().GetTexture()->Id();
    if (std::exchange(m_KnownTexture, texture) != texture)
        TextureRebuilt()(this);
}

// Opens the font file as soon as the asset is loaded, so that a damaged file throws then, and not when a text first uses the font.
void Font::TakeFile() { GetShapes(); }

const Class<Font> Font::s_Class("Font", [](Builder<Font>& c) {
    c.Base<Asset>();
    c.Saved("File", &Font::m_File);
    c.MadeFrom(".ttf .otf .ttc", "File");
    c.AfterRead<&Font::TakeFile>();
    c.Property("Default", &Font::Default);
});
const Class<FontStyle> s_StyleClass("FontStyle");
