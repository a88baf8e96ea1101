#include "engine/draw/Sprite.h"

#include "engine/object/Class.h"

Sprite::Sprite(Texture* texture, const Rect& rect, Vector2 pivot, float pixelsPerUnit, const Vector4& border)
    : m_Texture(texture), m_Rect(rect), m_Pivot(pivot), m_PixelsPerUnit(pixelsPerUnit), m_Border(border) {
    Mend();
}

void Sprite::Mend() {
    if (!(m_PixelsPerUnit > 0))
        m_PixelsPerUnit = 100;
    if (!(m_Rect.width > 0 && m_Rect.height > 0)) {
        const Texture* texture = m_Texture.Get();
        m_Rect = texture ? Rect{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())} : Rect{};
    }
}

Rect Sprite::OuterUv() const {
    const Texture* texture = m_Texture.Get();
    if (!texture)
        return {0, 0, 1, 1};
    const float width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    return {m_Rect.x / width, m_Rect.y / height, m_Rect.width / width, m_Rect.height / height};
}

Rect Sprite::InnerUv() const {
    const Texture* texture = m_Texture.Get();
    if (!texture)
        return {0, 0, 1, 1};
    const float width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    return Rect::FromCorners({(m_Rect.x + m_Border.x) / width, (m_Rect.y + m_Border.y) / height},
                             {(m_Rect.Right() - m_Border.z) / width, (m_Rect.Top() - m_Border.w) / height});
}

const Class<Sprite> Sprite::s_Class("Sprite", [](Builder<Sprite>& c) {
    c.Base<Asset>();
    c.Saved("Texture", &Sprite::m_Texture);
    c.Saved("Rect", &Sprite::m_Rect);  // none: the whole picture
    c.Saved("Pivot", &Sprite::m_Pivot);
    c.Saved("PixelsPerUnit", &Sprite::m_PixelsPerUnit);
    c.Saved("Border", &Sprite::m_Border);
    c.MadeFrom(".png .jpg .jpeg", "Texture");
    c.AfterRead<&Sprite::Mend>();
    c.New<Texture*, Rect, Vector2, float>();
    c.Property("texture", &Sprite::GetTexture);
    c.Property("rect", &Sprite::PixelRect);
    c.Property("pivot", &Sprite::Pivot);
    c.Property("pixelsPerUnit", &Sprite::PixelsPerUnit);
    c.Property("border", &Sprite::Border);
});
