/*
 * Reads the pose of one page and writes it to another. Of and ApplyTo both reach the colour
 * through TintedMaterial, so even reading a pose can give a page its own material.
 */
#include "client/ui/carousels/ItemPose.h"

#include "engine/draw/Renderer.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

Material* ItemPose::MaterialOf(const SceneObject& page) {
    auto* const renderer = page.GetComponent<Renderer>();
    if (!renderer)
        return nullptr;
    // Read before OwnMaterial, which puts the copy into this renderer: afterwards, the loop would
    // look for the copy and miss the renderers that still share the original.
    const Material* const shared = renderer->SharedMaterial();
    Material* const own = renderer->OwnMaterial();
    if (own != shared)
        for (Component* const part : page.GetComponentsInChildren(Class<Renderer>::Info(), true))
            if (auto* const other = static_cast<Renderer*>(part); other->SharedMaterial() == shared)
                other->SetSharedMaterial(own);
    return own;
}

Material* ItemPose::TintedMaterial(const SceneObject& page) {
    Material* const material = MaterialOf(page);
    return material && material->HasProperty("_Color") ? material : nullptr;
}

ItemPose ItemPose::Of(const SceneObject& page) {
    const Transform& place = page.GetTransform();
    const Material* const material = TintedMaterial(page);
    return {place.Position(), place.Rotation(), material ? std::optional(material->MainColor()) : std::nullopt};
}

void ItemPose::ApplyTo(SceneObject& page) const {
    page.GetTransform().SetPosition(Position);
    page.GetTransform().SetRotation(Rotation);
    // If either the page or the pose has no tint, only position and rotation change.
    if (Material* const material = TintedMaterial(page); material && Tint)
        material->SetMainColor(*Tint);
}
