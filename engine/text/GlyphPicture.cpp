#include "engine/text/GlyphPicture.h"

namespace {

// Texels between the glyphs, so that none shows at the edge of another.
constexpr int Gap = 1;
constexpr Color32 Nothing{255, 255, 255, 0};

}  // namespace

// Scripts get the texture from texts that show it. If they have destroyed or resized it, this starts with a new one.
Texture2D* GlyphPicture::GetTexture() {
    if (m_Texture && (m_Texture->IsDestroyed() || m_Texture->Width() != m_Width || m_Texture->Height() != m_Height)) {
        ++m_Round;
        m_Rows.clear();
        m_Texture = nullptr;
    }
    if (!m_Texture)
        Replace(FirstSize, FirstSize);
    return m_Texture.Get();
}

std::optional<GlyphPicture::Place> GlyphPicture::Add(int width, int height, std::span<const std::uint8_t> opacity) {
    if (width + 2 * Gap > LargestSize || height + 2 * Gap > LargestSize)
        return {};
    GetTexture();
    auto place = FindPlace(width + Gap, height + Gap);
    while (!place) {
        MakeRoom();
        place = FindPlace(width + Gap, height + Gap);
    }
    std::vector<Color32> pixels(opacity.size(), Nothing);
    for (std::size_t i = 0; i < opacity.size(); ++i)
        pixels[i].a = opacity[i];
    m_Texture->SetPixels(place->X, place->Y, width, height, pixels);
    return place;
}

// Finds a place in the first row that has room and isn't much higher than needed; else begins a new row.
std::optional<GlyphPicture::Place> GlyphPicture::FindPlace(int width, int height) {
    for (Row& row : m_Rows)
        if (height <= row.Height && height * 5 >= row.Height * 4 && row.Used + width <= m_Texture->Width()) {
            row.Used += width;
            return Place{row.Used - width, row.Y};
        }
    const int y = m_Rows.empty() ? Gap : m_Rows.back().Y + m_Rows.back().Height;
    if (y + height > m_Texture->Height() || Gap + width > m_Texture->Width())
        return {};
    m_Rows.push_back({y, height, Gap + width});
    return Place{Gap, y};
}

void GlyphPicture::MakeRoom() {
    const int width = m_Texture->Width(), height = m_Texture->Height();
    if (height < LargestSize) {
        const Keep<Texture2D> old = m_Texture;
        if (width > height)
            Replace(width, height * 2);
        else
            Replace(width * 2, height);
        m_Texture->SetPixels(0, 0, width, height, old->Pixels());
        return;
    }
    // Starts again empty. Glyphs that texts still show are drawn again.
    ++m_Round;
    m_Rows.clear();
    Replace(width, height);
}

void GlyphPicture::Replace(int width, int height) {
    m_Width = width;
    m_Height = height;
    m_Texture = new Texture2D(width, height);
    m_Texture->SetName("Glyphs");
    m_Texture->SetPixels(std::vector<Color32>(std::size_t(width) * height, Nothing));
}
