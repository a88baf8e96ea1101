#pragma once

#include "engine/draw/Texture.h"
#include "engine/math/Rect.h"

#include <optional>

// A rectangle of a picture, with what is needed to show it in the right place and size. In scripts, Sprite.New takes Texture, PixelRect,
// Pivot and PixelsPerUnit.
class Sprite : public Asset {
public:
    Sprite() = default;
    // The rectangle is in pixels from the bottom left, the pivot in parts of it (0.5 = middle), the border in pixels:
    // left, bottom, right, top.
    Sprite(Texture* texture, const Rect& rect, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100, const Vector4& border = {});

    Texture* GetTexture() const { return m_Texture.Get(); }
    const Rect& PixelRect() const { return m_Rect; }
    // The point that a SpriteRenderer puts at its object's position: {0, 0} is the lower left corner, {1, 1} the upper right one.
    Vector2 Pivot() const { return m_Pivot; }
    float PixelsPerUnit() const { return m_PixelsPerUnit; }  // how many pixels make a unit of the scene
    // The edges that keep their size when the sprite is stretched as a frame, in pixels: left, bottom, right, top.
    const Vector4& Border() const { return m_Border; }

    Vector2 Size() const { return m_Rect.Size() / m_PixelsPerUnit; }  // in units
    // The rectangle and, inside it, the part within the border, as texture coordinates.
    Rect OuterUv() const;
    Rect InnerUv() const;
    // The part of the rectangle outside which all pixels are transparent, as fractions of the rectangle's size. The whole
    // rectangle when that isn't certain, as for a render texture.
    Rect FilledPart() const;

private:
    static const Class<Sprite> s_Class;

    void Mend();  // replaces impossible values by their defaults

    Use<Texture> m_Texture;
    Rect m_Rect;
    Vector2 m_Pivot{0.5f, 0.5f};
    float m_PixelsPerUnit = 100;
    Vector4 m_Border;
    mutable std::optional<Rect> m_FilledPart;
};
