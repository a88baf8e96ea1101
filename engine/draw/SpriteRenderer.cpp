/*
 * Draws a sprite as one rectangle of two triangles in the object's own space, which the object's
 * matrix then places in the scene. Area gives the full rectangle for both WorldBounds and Draw.
 * Draw then shrinks it to the part that has visible pixels, so the bounds can be larger than what
 * is drawn.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/Brush.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

namespace {

// The sprite's rectangle around its pivot, in units.
Rect Area(const Sprite& sprite, bool flipX, bool flipY) {
    const Vector2 size = sprite.Size();
    // Mirroring moves the pivot as well, from 0.25 to 0.75 for example, so the same point of the
    // picture stays at the object's position.
    const Vector2 pivot{flipX ? 1 - sprite.Pivot().x : sprite.Pivot().x, flipY ? 1 - sprite.Pivot().y : sprite.Pivot().y};
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

}  // namespace

Bounds SpriteRenderer::WorldBounds() const {
    const Matrix& placement = GetTransform().LocalToWorld();
    const Sprite* sprite = m_Sprite.Get();
    // Without a sprite, the bounds shrink to the point where the object is.
    const Rect area = sprite ? Area(*sprite, m_FlipX, m_FlipY) : Rect{};
    return Bounds::FromCorners(area.Position(), Vector2{area.Right(), area.Top()}).Transformed(placement);
}

void SpriteRenderer::Draw(Brush& brush) {
    const Sprite* sprite = m_Sprite.Get();
    if (!sprite || !sprite->GetTexture())
        return;
    const Rect area = Area(*sprite, m_FlipX, m_FlipY), uv = sprite->OuterUv();
    // Transparent edges needn't be drawn, unless the renderer has a material: that may show something there.
    const Rect filled = SharedMaterial() ? Rect{0, 0, 1, 1} : sprite->FilledPart();
    // The filled part is mirrored with the picture: from 0.1 to 0.6 becomes 0.4 to 0.9.
    const float left = m_FlipX ? 1 - filled.Right() : filled.x, bottom = m_FlipY ? 1 - filled.Top() : filled.y;
    Vertex vertices[4];
    for (int i = 0; i < 4; ++i) {
        // The corners are lower left, upper left, upper right, lower right.
        const float x = i / 2 ? left + filled.width : left, y = i == 1 || i == 2 ? bottom + filled.height : bottom;
        vertices[i].Position = {area.x + x * area.width, area.y + y * area.height, 0};
        // Flipping swaps texture coordinates, not corners, so the triangles keep their direction.
        vertices[i].Uv[0] = {uv.x + (m_FlipX ? 1 - x : x) * uv.width, uv.y + (m_FlipY ? 1 - y : y) * uv.height};
        vertices[i].Color = m_Color;
    }
    constexpr std::uint16_t triangles[] = {0, 1, 2, 2, 3, 0};
    brush.DrawTriangles(vertices, triangles, GetTransform().LocalToWorld(), sprite->GetTexture());
}

const Class<SpriteRenderer> SpriteRenderer::s_Class("SpriteRenderer", [](Builder<SpriteRenderer>& c) {
    c.Base<Renderer>();
    c.Field("Sprite", &SpriteRenderer::m_Sprite, &SpriteRenderer::SetSprite);
    c.Field("Color", &SpriteRenderer::m_Color, &SpriteRenderer::SetColor);
    c.Field("FlipX", &SpriteRenderer::m_FlipX, &SpriteRenderer::SetFlipX);
    c.Field("FlipY", &SpriteRenderer::m_FlipY, &SpriteRenderer::SetFlipY);
});
