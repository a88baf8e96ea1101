#pragma once

#include "engine/ui/MeshEffect.h"
#include "engine/ui/RectTransform.h"

class Image;
class Sprite;

// Mirrors an image whose sprite has only the left half, the lower half or the lower left quarter of a picture, so that the whole picture
// is seen. For simple images that fill their rectangle. It has to be the first MeshEffect of its object.
class UIImageMirror final : public MeshEffect {
public:
    // Which part of the whole picture the sprite has: the left half, the lower half, the lower left quarter.
    enum class MirrorDir : int { Horizontal = 0, Vertical = 1, Quater = 2 };

    // Gives the rectangle the size of the sprite (its pixels, divided by Image::PixelsPerUnit), twice as much along each
    // mirrored axis.
    void SetNativeSize();
    RectTransform& RectTrans() const { return RectTransform::OfOrMake(GetSceneObject()); }

    void OnCreated() override;
    void ModifyMesh(VertexBuffer& mesh) override;

private:
    static const Class<UIImageMirror> s_Class;

    Image* GetImage() const;
    bool MirrorsAlong(RectAxis axis) const;
    void SqueezeVertices(VertexBuffer& mesh, Vector2 corner) const;

    MirrorDir _direction = MirrorDir::Horizontal;
};
