#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

// Shows a sprite in the scene, in the plane of its object's x and y axes.
class SpriteRenderer : public Renderer {
public:
    Sprite* GetSprite() const { return m_Sprite.Get(); }
    void SetSprite(Sprite* sprite) { m_Sprite = sprite; }
    const Color& GetColor() const { return m_Color; }  // the sprite's colours are multiplied by it
    void SetColor(const Color& color) noexcept { m_Color = color; }
    bool FlipX() const { return m_FlipX; }  // mirrors the sprite from left to right
    void SetFlipX(bool flip) noexcept { m_FlipX = flip; }
    bool FlipY() const { return m_FlipY; }  // mirrors the sprite from top to bottom
    void SetFlipY(bool flip) noexcept { m_FlipY = flip; }

    Bounds WorldBounds() const override;

protected:
    void Draw(Brush& brush) override;

private:
    static const Class<SpriteRenderer> s_Class;

    Use<Sprite> m_Sprite;
    Color m_Color = Color::White;
    bool m_FlipX = false, m_FlipY = false;
};
