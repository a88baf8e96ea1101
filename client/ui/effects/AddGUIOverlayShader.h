#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

// Lets all images and texts that stand on its object or below it, when it starts, be seen through whatever is before them.
class AddGUIOverlayShader final : public Behaviour {
public:
    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<AddGUIOverlayShader> s_Class;

    static inline Use<Material> OverlayMaterial;
};
