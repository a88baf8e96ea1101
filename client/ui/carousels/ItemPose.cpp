#include "client/ui/carousels/ItemPose.h"

#include "engine/draw/Renderer.h"
#include "engine/object/SceneObject.h"

Material* ItemPose::TintedMaterial(const SceneObject& page) {
    const auto* const renderer = page.GetComponent<Renderer>();
    Material* const material = renderer ? renderer->SharedMaterial() : nullptr;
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
    if (Material* const material = TintedMaterial(page); material && Tint)
        material->SetMainColor(*Tint);
}
