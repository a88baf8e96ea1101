/*
 * Draws a chosen part of a texture over the rectangle by remapping the texture coordinates of the
 * mesh that the base class makes. Setters skip equal values and otherwise mark what has to be made
 * again.
 */
#include "engine/ui/RawImage.h"

#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

void RawImage::SetTexture(Texture* texture) {
    if (m_Texture.Get() == texture)
        return;
    m_Texture = texture;
    SetVerticesDirty();
    SetMaterialDirty();
}

void RawImage::SetUvRect(const Rect& part) {
    if (m_UvRect == part)
        return;
    m_UvRect = part;
    SetVerticesDirty();
}

void RawImage::SetNativeSize() {
    if (!m_Texture)
        return;
    RectTransform& rect = GetRectTransform();
    // With both anchors in one point, the parent adds nothing to the size, so the size delta is
    // the size itself.
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSizeDelta({static_cast<float>(m_Texture->Width()) * m_UvRect.width, static_cast<float>(m_Texture->Height()) * m_UvRect.height});
}

void RawImage::FillMesh(VertexBuffer& mesh) {
    MaskableGraphic::FillMesh(mesh);
    // Needs the base mesh first. With x 0.25 and width 0.5, a coordinate of 0 becomes 0.25 and 1
    // becomes 0.75.
    for (Vertex& vertex : mesh.Vertices())
        vertex.Uv[0] = m_UvRect.Position() + Scale(vertex.Uv[0], m_UvRect.Size());
}

const Class<RawImage> RawImage::s_Class("RawImage", [](Builder<RawImage>& c) {
    c.Base<MaskableGraphic>();
    c.Field("Texture", &RawImage::m_Texture, &RawImage::SetTexture);
    c.Field("UvRect", &RawImage::m_UvRect, &RawImage::SetUvRect);
    c.Function("SetNativeSize", &RawImage::SetNativeSize);
});
