/*
 * Appends a material to the renderers under a model whose names contain "Body", and takes it off
 * again. Both directions pick the renderers through the same helper, change a copy of the material
 * list and set it back. The hologram functions, which scripts can call, pass the saved material on
 * to them.
 */
#include "client/looks/GameTownShaderControl.h"

#include "engine/draw/Renderer.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

namespace {

// The match is case-sensitive: "Body_1" counts, "body_1" doesn't. Without a model the list is
// empty, so the callers' loops do nothing.
std::vector<Renderer*> CollectBodyRenderers(const SceneObject* model) {
    std::vector<Renderer*> found;
    if (model)
        for (Component* const renderer : model->GetComponentsInChildren(Class<Renderer>::Info()))
            if (renderer->Name().find("Body") != std::string::npos)
                found.push_back(static_cast<Renderer*>(renderer));
    return found;
}

}  // namespace

void GameTownShaderControl::AddToBody(const SceneObject* model, Material* material) {
    if (!material)
        return;
    for (Renderer* const renderer : CollectBodyRenderers(model)) {
        std::vector<Material*> materials = renderer->SharedMaterials();
        materials.push_back(material);
        renderer->SetSharedMaterials(materials);
    }
}

// Looks for the material by its name, since a renderer may have replaced it by a copy.
void GameTownShaderControl::RemoveFromBody(const SceneObject* model, std::string_view material) {
    for (Renderer* const renderer : CollectBodyRenderers(model)) {
        std::vector<Material*> materials = renderer->SharedMaterials();
        const auto last = std::find_if(
            materials.rbegin(), materials.rend(), [material](const Material* listed) { return listed && listed->Name() == material; });
        if (last == materials.rend())
            continue;
        // base() points one element past the one that a reverse iterator stands for, so the step
        // to next(last) is needed to erase the found entry itself. If entries 1 and 2 of three
        // have the name, entry 2 goes and entry 1 stays.
        materials.erase(std::next(last).base());
        renderer->SetSharedMaterials(materials);
    }
}

void GameTownShaderControl::RemoveHologramMaterial(const SceneObject* obj) {
    if (hologramMat)
        RemoveFromBody(obj, hologramMat->Name());
}

const Class<GameTownShaderControl> GameTownShaderControl::s_Class("GameTownShaderControl", [](Builder<GameTownShaderControl>& c) {
    c.Base<Behaviour>();
    c.Saved("hologramMat", &GameTownShaderControl::hologramMat);
    c.Function("GetInst", &GameTownShaderControl::GetInst);
    c.Function("AddHologramMaterial", &GameTownShaderControl::AddHologramMaterial);
    c.Function("RemoveHologramMaterial", &GameTownShaderControl::RemoveHologramMaterial);
});
