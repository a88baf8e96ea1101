#pragma once

#include <string_view>

class Material;
class SceneObject;
template <class T> class Class;

// Gives the skinned meshes of a model an extra material, such as an outline. Each mesh is drawn once more with it; of a mesh with
// several parts, only the last part.
class MaterialTool {
public:
    // Returns a material of the content's folder resources/Material, such as "UI_NoAlpha", or nothing when there is none of that name.
    static Material* LoadFromResource(std::string_view name);

    // Adds the material to all active skinned meshes of the model. Does nothing without a model or a material.
    static void AddMaterial(SceneObject* target, Material* material);
    // Removes the material from all active skinned meshes of the model, however often it was added.
    static void RemoveMaterial(SceneObject* target, Material* material);

private:
    static const Class<MaterialTool> s_Class;
};
