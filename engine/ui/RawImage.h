#pragma once

#include "engine/ui/Graphic.h"

// Shows any texture, also one that a camera draws into.
class RawImage : public MaskableGraphic {
public:
    Texture* GetTexture() const { return m_Texture.Get(); }
    void SetTexture(Texture* texture);
    const Rect& UvRect() const { return m_UvRect; }  // the part of the texture that is shown, 0 to 1
    void SetUvRect(const Rect& part);
    void SetNativeSize();  // gives the rectangle a unit for each pixel of the shown part

    Texture* MainTexture() const override { return m_Texture.Get(); }

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<RawImage> s_Class;

    Use<Texture> m_Texture;
    Rect m_UvRect{0, 0, 1, 1};
};
