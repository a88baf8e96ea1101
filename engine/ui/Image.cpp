/*
 * Keeps what an image shows and derives its texture and sizes from that. Changing a sprite marks
 * everything, since layout, mesh and texture all depend on it; the other setters go through Set,
 * which marks only the vertices. FillMesh later reads this state when the mesh is made anew.
 */
#include "engine/ui/Image.h"

#include "engine/draw/Texture.h"
#include "engine/object/Class.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

// State

void Image::SetSprite(Sprite* sprite) {
    // Comes before the comparison, so that setting the same sprite, or none again, also ends the
    // waiting.
    SetAwaitsSprite(false);
    if (m_Sprite.Get() == sprite)
        return;
    m_Sprite = sprite;
    SetAllDirty();
}

void Image::SetAwaitsSprite(bool on) { Set(m_AwaitsSprite, on); }

void Image::SetOverrideSprite(Sprite* sprite) {
    if (m_OverrideSprite.Get() == sprite)
        return;
    m_OverrideSprite = sprite;
    SetAllDirty();
}

void Image::SetType(ImageType type) { Set(m_Type, type); }
void Image::SetPreservesAspect(bool on) { Set(m_PreserveAspect, on); }
void Image::SetFillsCenter(bool on) { Set(m_FillCenter, on); }
// The comparison also turns NaN into 0. A stored NaN would never equal itself, so Set would mark
// the vertices at every call.
void Image::SetFillAmount(float amount) { Set(m_FillAmount, amount > 0 ? std::min(amount, 1.0f) : 0); }
void Image::SetFillMethod(ImageFill method) { Set(m_FillMethod, method); }
void Image::SetFillsBackwards(bool on) { Set(m_FillBackwards, on); }

Texture* Image::MainTexture() const {
    const Sprite* sprite = ShownSprite();
    return sprite ? sprite->GetTexture() : nullptr;
}

// Sizes

float Image::PixelsPerUnit() const {
    const Sprite* sprite = ShownSprite();
    const Canvas* canvas = GetCanvas();
    // A sprite with 200 pixels per unit on a canvas with a reference of 100 gives 2, so 64 of its
    // pixels span 32 units.
    return (sprite ? sprite->PixelsPerUnit() : 100) / (canvas ? canvas->ReferencePixelsPerUnit() : 100);
}

void Image::SetNativeSize() {
    const Sprite* sprite = ShownSprite();
    if (!sprite)
        return;
    RectTransform& rect = GetRectTransform();
    // The anchors have to coincide first: then the size delta is the whole size, independent of
    // the parent's.
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSizeDelta(sprite->PixelRect().Size() / PixelsPerUnit());
    SetAllDirty();
}

float Image::PreferredSize(RectAxis axis) {
    const Sprite* sprite = ShownSprite();
    if (!sprite)
        return 0;
    return Along(axis, sprite->PixelRect().Size()) / PixelsPerUnit();
}

const Class<Image> Image::s_Class("Image", [](Builder<Image>& c) {
    c.Base<MaskableGraphic>();
    c.Field("Sprite", &Image::m_Sprite, &Image::SetSprite);
    c.Field("Type", &Image::m_Type, &Image::SetType);
    c.Field("PreservesAspect", &Image::m_PreserveAspect, &Image::SetPreservesAspect);
    c.Field("FillsCenter", &Image::m_FillCenter, &Image::SetFillsCenter);
    c.Field("FillAmount", &Image::m_FillAmount, &Image::SetFillAmount);
    c.Field("FillMethod", &Image::m_FillMethod, &Image::SetFillMethod);
    c.Field("FillsBackwards", &Image::m_FillBackwards, &Image::SetFillsBackwards);
    c.Property("OverrideSprite", &Image::OverrideSprite, &Image::SetOverrideSprite);
    c.Property("PixelsPerUnit", &Image::PixelsPerUnit);
    c.Property("PreferredWidth", &Image::PreferredWidth);
    c.Property("PreferredHeight", &Image::PreferredHeight);
    c.Function("SetNativeSize", &Image::SetNativeSize);
});
const Class<ImageType> s_TypeClass("ImageType");
const Class<ImageFill> s_FillClass("ImageFill");
