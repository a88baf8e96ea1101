/*
 * Adds a material to the skinned meshes below an object, takes it away again, and loads such
 * materials by name. AddMaterial and RemoveMaterial each hand a small function to ChangeMaterials,
 * which walks the meshes and writes a list back only if that function reports a change.
 */
#include "client/actors/MaterialTool.h"

#include "engine/model/SkinnedMeshRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"

namespace {

// Calls `change` for each skinned mesh that has materials, with a list of them. If it returns true, the mesh gets the changed list.
template <class F> void ChangeMaterials(const SceneObject* target, const Material* material, F change) {
    if (!target || !material)
        return;
    for (Component* const component : target->GetComponentsInChildren(Class<SkinnedMeshRenderer>::Info())) {
        Renderer& skin = *static_cast<SkinnedMeshRenderer*>(component);
        std::vector<Material*> materials = skin.SharedMaterials();
        // The list is a copy, so a change shows only once it is set again. A mesh with an empty
        // list is left alone, so the extra material never becomes its only one.
        if (!materials.empty() && change(skin, materials))
            skin.SetSharedMaterials(materials);
    }
}

}  // namespace

Material* MaterialTool::LoadFromResource(std::string_view name) { return Resources::Load<Material>(std::string("Material/").append(name)); }

void MaterialTool::AddMaterial(SceneObject* target, Material* material) {
    ChangeMaterials(target, material, [material](const Renderer&, std::vector<Material*>& materials) {
        materials.push_back(material);
        return true;
    });
}

void MaterialTool::RemoveMaterial(SceneObject* target, Material* material) {
    ChangeMaterials(target, material, [material](const Renderer& skin, std::vector<Material*>& materials) {
        // The renderer decides which entries stand for the material, instead of a plain comparison
        // of pointers. A list of A, M, M becomes A when M is removed: two entries go, and 2 > 0
        // has the list set.
        return std::erase_if(materials, [&](const Material* listed) { return skin.StandsFor(listed, *material); }) > 0;
    });
}

const Class<MaterialTool> MaterialTool::s_Class("MaterialTool", [](Builder<MaterialTool>& c) {
    c.Function("LoadFromResource", &MaterialTool::LoadFromResource);
    c.Function("AddMaterial", &MaterialTool::AddMaterial);
    c.Function("RemoveMaterial", &MaterialTool::RemoveMaterial);
});
