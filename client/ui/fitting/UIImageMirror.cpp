/*
 * Turns the four-cornered mesh of a simple image into one that shows the picture together with its
 * mirror image. ModifyMesh first squeezes the corners into the lower left part of the rectangle,
 * and then appends mirrored copies of them with the triangles in between. The squeezing has to
 * come first, because the copies are made from the squeezed corners. The triangles refer to
 * vertices by number, so they rely on the order of the corners and on the order in which copies
 * are added.
 */
#include "client/ui/fitting/UIImageMirror.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/VertexBuffer.h"

namespace {

constexpr int Corners = 4;  // of a plain image: bottom left, top left, top right, bottom right

// The parameter `sum` is the coordinate of a point plus that of its mirror image.
int CopyMirrored(VertexBuffer& mesh, int source, RectAxis axis, float sum) {
    // This is a copy, of which only one coordinate changes. Everything else stays that of the
    // source vertex, and so the picture runs backwards in the new part.
    Vertex vertex = mesh.GetVertex(source);
    float& place = axis == RectAxis::Horizontal ? vertex.Position.x : vertex.Position.y;
    // In a rectangle from x = 10 to 110, the sum is 120: a point at 10 goes to 110, and one at 60,
    // on the mirror axis, stays.
    place = sum - place;
    return mesh.AddVertex(vertex);
}

// Corners 2 and 3 lie on the mirror axis and are shared by both halves, so only 0 and 1 are
// copied. The bottom copy becomes vertex 4 and the top one vertex 5, numbers that MirrorQuarter
// relies on.
void MirrorHorizontal(VertexBuffer& mesh, float sum) {
    const int bottom = CopyMirrored(mesh, 0, RectAxis::Horizontal, sum);
    const int top = CopyMirrored(mesh, 1, RectAxis::Horizontal, sum);
    mesh.AddTriangle(2, bottom, 3);
    mesh.AddTriangle(2, top, bottom);
}

// Here the shared edge is the one between corners 1 and 2, at half the height.
void MirrorVertical(VertexBuffer& mesh, float sum) {
    const int left = CopyMirrored(mesh, 0, RectAxis::Vertical, sum);
    const int right = CopyMirrored(mesh, 3, RectAxis::Vertical, sum);
    mesh.AddTriangle(2, 1, left);
    mesh.AddTriangle(2, left, right);
}

// Completes the lower half first, and then mirrors all of it to the top.
void MirrorQuarter(VertexBuffer& mesh, Vector2 sum) {
    // Afterwards, 0, 3 and 4 are the bottom row from left to right, and 1, 2 and 5 the row at half
    // the height. The copies of the bottom row become the top row.
    MirrorHorizontal(mesh, sum.x);
    const int left = CopyMirrored(mesh, 0, RectAxis::Vertical, sum.y);
    const int middle = CopyMirrored(mesh, 3, RectAxis::Vertical, sum.y);
    const int right = CopyMirrored(mesh, 4, RectAxis::Vertical, sum.y);
    mesh.AddTriangle(middle, 1, left);
    mesh.AddTriangle(middle, 2, 1);
    mesh.AddTriangle(middle, 5, 2);
    mesh.AddTriangle(middle, right, 5);
}

}  // namespace

// ModifyMesh and SetNativeSize need an image; one that is already there is kept.
void UIImageMirror::OnCreated() { GetSceneObject().GetOrAddComponent<Image>(); }

// Null if the graphic is of another kind, so callers have to check.
Image* UIImageMirror::GetImage() const { return dynamic_cast<Image*>(GetGraphic()); }

bool UIImageMirror::MirrorsAlong(RectAxis axis) const {
    return _direction == MirrorDir::Quater || _direction == (axis == RectAxis::Horizontal ? MirrorDir::Horizontal : MirrorDir::Vertical);
}

void UIImageMirror::ModifyMesh(VertexBuffer& mesh) {
    const Image* const image = GetImage();
    // Other image types, or a mesh that another effect has already extended, don't have the four
    // corners that the fixed vertex numbers stand for. Such a mesh is left unchanged.
    if (!IsActiveAndEnabled() || !image || image->Type() != ImageType::Simple || mesh.VertexCount() != Corners)
        return;
    const Rect rect = image->PixelAdjustedRect();
    const Vector2 sum = 2 * rect.Center();
    SqueezeVertices(mesh, rect.Position());
    switch (_direction) {
    case MirrorDir::Horizontal: return MirrorHorizontal(mesh, sum.x);
    case MirrorDir::Vertical: return MirrorVertical(mesh, sum.y);
    case MirrorDir::Quater: return MirrorQuarter(mesh, sum);
    }
}

// Moves each vertex half of the way to the rectangle's corner, along the mirrored axes only. With
// the corner at x = 10, a vertex at 110 goes to 60, and one at 10 stays.
void UIImageMirror::SqueezeVertices(VertexBuffer& mesh, Vector2 corner) const {
    for (Vertex& vertex : mesh.Vertices()) {
        if (MirrorsAlong(RectAxis::Horizontal))
            vertex.Position.x = (vertex.Position.x + corner.x) * 0.5f;
        if (MirrorsAlong(RectAxis::Vertical))
            vertex.Position.y = (vertex.Position.y + corner.y) * 0.5f;
    }
}

void UIImageMirror::SetNativeSize() {
    const Image* const image = GetImage();
    const Sprite* const sprite = image ? image->ShownSprite() : nullptr;
    if (!sprite)
        return;
    // A sprite 120 pixels wide with 2 pixels per unit gives 60, and so a rectangle 120 wide if it
    // is mirrored horizontally.
    const Vector2 size = sprite->PixelRect().Size() / image->PixelsPerUnit();
    RectTransform& rect = RectTrans();
    // While the anchors are apart, SizeDelta is relative to the distance between them; once they
    // coincide, it is the size itself.
    rect.SetAnchorMax(rect.AnchorMin());
    switch (_direction) {
    case MirrorDir::Horizontal: rect.SetSizeDelta({2 * size.x, size.y}); break;
    case MirrorDir::Vertical: rect.SetSizeDelta({size.x, 2 * size.y}); break;
    case MirrorDir::Quater: rect.SetSizeDelta(2 * size); break;
    }
    SetVerticesDirty();
}

const Class<UIImageMirror> UIImageMirror::s_Class("UIImageMirror", [](Builder<UIImageMirror>& c) {
    c.Base<MeshEffect>();
    c.Saved("_direction", &UIImageMirror::_direction);  // which part of the whole picture the sprite has
});
const Class<UIImageMirror::MirrorDir> s_DirectionClass("UIImageMirror.MirrorDir");
