#pragma once

#include "engine/ui/MeshEffect.h"
#include "engine/ui/RectTransform.h"

class Image;
class Sprite;

// Makes a whole picture of an image that has only the left half of it, the lower one, or the lower left quarter. For plain images that
// fill their rectangle. It has to be the first MeshEffect of its object.
class UIImageMirror final : public MeshEffect {
public:
    // What the picture is: the left half, the lower half, the lower left quarter.
    enum class MirrorDir : int { Horizontal = 0, Vertical = 1, Quater = 2 };

    // The size at which one pixel of the sprite is one of the reference resolution.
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
