#pragma once

#include <string_view>

class Material;
class SceneObject;
template <class T> class Class;

// An extra material over a whole model, such as an outline.
class MaterialTool {
public:
    // Of those that are built into the program. None when there is no such material.
    static Material* LoadFromResource(std::string_view name);

    // On everything of the model that is active and follows bones. Nothing happens without a model or a material.
    static void AddMaterial(SceneObject* target, Material* material);
    static void RemoveMaterial(SceneObject* target, Material* material);  // however often it was added

private:
    static const Class<MaterialTool> s_Class;
};
