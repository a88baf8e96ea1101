#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

// Draws images and texts over whatever is in front of them: all that are on its object or below it at the start.
class AddGUIOverlayShader final : public Behaviour {
public:
    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<AddGUIOverlayShader> s_Class;

    static inline Use<Material> OverlayMaterial;
};
