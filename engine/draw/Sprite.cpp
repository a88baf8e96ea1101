/*
 * Converts a sprite's rectangle from pixels to the fractions that drawing needs. Mend runs after
 * reading and at the end of the constructor that takes values, so that the divisions elsewhere
 * have usable numbers. OuterUv and InnerUv calculate anew at each call, while FilledPart keeps its
 * first result.
 */
#include "engine/draw/Sprite.h"

#include "engine/base/Errors.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"

Sprite::Sprite(Texture* texture, const Rect& rect, Vector2 pivot, float pixelsPerUnit, const Vector4& border)
    : m_Texture(texture), m_Rect(rect), m_Pivot(pivot), m_PixelsPerUnit(pixelsPerUnit), m_Border(border) {
    Mend();
}

void Sprite::Mend() {
    // Written as "not greater than 0" so that NaN is replaced too, not just zero and negative
    // values.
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
    // The border's x and y move the lower left corner inwards, z and w the upper right one. With a
    // texture 128 wide, a rectangle from 0 to 64 and borders of 8, u goes from 0.0625 to 0.4375.
    return Rect::FromCorners({(m_Rect.x + m_Border.x) / width, (m_Rect.y + m_Border.y) / height},
                             {(m_Rect.Right() - m_Border.z) / width, (m_Rect.Top() - m_Border.w) / height});
}

Rect Sprite::FilledPart() const {
    const auto* picture = dynamic_cast<const Texture2D*>(m_Texture.Get());
    if (!picture || !picture->HasLastingGaps())
        return {0, 0, 1, 1};
    if (!m_FilledPart) {
        m_FilledPart = Rect{0, 0, 1, 1};  // stays for a damaged picture, about which drawing logs an error
        try {
            const Rect filled = picture->FilledPart(m_Rect);
            // From pixels of the texture to fractions of the rectangle: in one from 10 to 30, a
            // filled part from 15 to 25 starts at 0.25 and is 0.5 wide.
            m_FilledPart = {(filled.x - m_Rect.x) / m_Rect.width, (filled.y - m_Rect.y) / m_Rect.height, filled.width / m_Rect.width,
                            filled.height / m_Rect.height};
        } catch (const FormatError&) {
        }
    }
    return *m_FilledPart;
}

const Class<Sprite> Sprite::s_Class("Sprite", [](Builder<Sprite>& c) {
    c.Base<Asset>();
    c.Field("Texture", &Sprite::m_Texture, nullptr);
    c.Field("PixelRect", &Sprite::m_Rect, nullptr);  // in pixels from the bottom left; without a size: the whole picture
    c.Field("Pivot", &Sprite::m_Pivot, nullptr);
    c.Field("PixelsPerUnit", &Sprite::m_PixelsPerUnit, nullptr);
    c.Field("Border", &Sprite::m_Border, nullptr);
    c.MadeFrom(".png .jpg .jpeg", "Texture");
    c.AfterRead<&Sprite::Mend>();
    c.New<Texture*, Rect, Vector2, float>();
});
