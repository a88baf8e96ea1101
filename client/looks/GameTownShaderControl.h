#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

#include <string_view>

// Makes characters look like holograms, or ends that: adds a material to the parts whose names have "Body" in them, or removes it.
class GameTownShaderControl final : public Behaviour {
public:
    static GameTownShaderControl* GetInst() { return s_Instance.Get(); }  // the latest control; nothing once it is destroyed

    void AddHologramMaterial(const SceneObject* obj) { AddToBody(obj, hologramMat.Get()); }
    void RemoveHologramMaterial(const SceneObject* obj);  // undoes one call of AddHologramMaterial

    // Add any material to the parts with "Body" in their names, or remove the last material with this name from each of them.
    static void AddToBody(const SceneObject* model, Material* material);
    static void RemoveFromBody(const SceneObject* model, std::string_view material);

    void OnCreated() override { s_Instance = this; }

private:
    static const Class<GameTownShaderControl> s_Class;

    static inline Ref<GameTownShaderControl> s_Instance;

    Use<Material> hologramMat;
};
