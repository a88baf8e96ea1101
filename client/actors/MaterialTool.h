#pragma once

#include <string_view>

class Material;
class SceneObject;
template <class T> class Class;

// An extra material over a whole model, such as an outline.
class MaterialTool {
public:
    // Returns a material that is built into the program, or nothing when there is none of that name.
    static Material* LoadFromResource(std::string_view name);

    // Adds the material to all active skinned meshes of the model. Does nothing without a model or a material.
    static void AddMaterial(SceneObject* target, Material* material);
    static void RemoveMaterial(SceneObject* target, Material* material);  // however often it was added

private:
    static const Class<MaterialTool> s_Class;
};
