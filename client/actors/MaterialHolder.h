#pragma once

#include "engine/draw/Renderer.h"

// Materials that scripts can put on a renderer by number.
class MaterialHolder final : public Behaviour {
public:
    // One that isn't there changes nothing.
    void SetRenderMat(int index);

private:
    static const Class<MaterialHolder> s_Class;

    Ref<Renderer> Render;
    std::vector<Use<Material>> Mats;
};
