#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/LayoutSource.h"

enum class ImageType : int { Simple = 0, Sliced = 1, Tiled = 2, Filled = 3 };
enum class ImageFill : int { Horizontal = 0, Vertical = 1, Radial = 2 };

// Shows a sprite, or a plain area without one.
class Image : public MaskableGraphic, public LayoutSource {
public:
    Sprite* GetSprite() const { return m_Sprite.Get(); }
    void SetSprite(Sprite* sprite);
    // Set while a sprite is being loaded: an image without one then draws nothing, so that no plain area flashes up first.
    void SetAwaitsSprite(bool on);
    // While it is set, it is shown in place of Sprite.
    Sprite* OverrideSprite() const { return m_OverrideSprite.Get(); }
    void SetOverrideSprite(Sprite* sprite);
    Sprite* ShownSprite() const { return m_OverrideSprite ? m_OverrideSprite.Get() : m_Sprite.Get(); }

    // Simple stretches the sprite, Sliced keeps the size of its Border, Tiled repeats what is inside the Border, and Filled
    // shows a part.
    ImageType Type() const { return m_Type; }
    void SetType(ImageType type);
    // Images of the types Simple and Filled keep the sprite's proportions.
    bool PreservesAspect() const { return m_PreserveAspect; }
    void SetPreservesAspect(bool on);
    bool FillsCenter() const { return m_FillCenter; }  // whether images of the types Sliced and Tiled show their middle part
    void SetFillsCenter(bool on);

    // Images of the type Filled show this part of their sprite, 0 to 1: from the left, from below, or clockwise from the top.
    float FillAmount() const { return m_FillAmount; }
    void SetFillAmount(float amount);
    // Along which axis images of the type Filled are filled, or around their middle.
    ImageFill FillMethod() const { return m_FillMethod; }
    void SetFillMethod(ImageFill method);
    bool FillsBackwards() const { return m_FillBackwards; }  // fills from the right, from above or counter-clockwise
    void SetFillsBackwards(bool on);

    // Sprite pixels in one unit.
    float PixelsPerUnit() const;
    // Gives the rectangle the size of the sprite: its pixels, divided by PixelsPerUnit. Does nothing without a sprite.
    void SetNativeSize();
    float PreferredWidth() { return PreferredSize(RectAxis::Horizontal); }  // the sprite's width in units; 0 without a sprite
    float PreferredHeight() { return PreferredSize(RectAxis::Vertical); }   // the sprite's height in units; 0 without a sprite

    Texture* MainTexture() const override;
    float MinSize(RectAxis) override { return 0; }
    float PreferredSize(RectAxis axis) override;

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<Image> s_Class;

    Rect DrawnRect(const Sprite& sprite) const;
    void FillFrame(VertexBuffer& mesh, const Sprite& sprite) const;
    void FillPart(VertexBuffer& mesh, const Sprite& sprite) const;
    template <class T> void Set(T& value, T wanted) {
        if (value == wanted)
            return;
        value = wanted;
        SetVerticesDirty();
    }

    Use<Sprite> m_Sprite, m_OverrideSprite;
    bool m_AwaitsSprite = false;
    ImageType m_Type = ImageType::Simple;
    bool m_PreserveAspect = false;
    bool m_FillCenter = true;
    float m_FillAmount = 1;
    ImageFill m_FillMethod = ImageFill::Horizontal;
    bool m_FillBackwards = false;
};
