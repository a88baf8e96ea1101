#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

// Draws images and texts without a depth test, so that solid objects of the scene in front of them don't hide them.
// Applies to all images and texts that are on its object or below it at the start.
class AddGUIOverlayShader final : public Behaviour {
public:
    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<AddGUIOverlayShader> s_Class;

    static inline Use<Material> OverlayMaterial;
};
