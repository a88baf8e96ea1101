#pragma once

#include "engine/draw/Renderer.h"

// Materials that scripts can put on a renderer by number.
class MaterialHolder final : public Behaviour {
public:
    // Puts the material with this index on the renderer; the first one has 0. Does nothing when there is no such index.
    void SetRenderMat(int index);

private:
    static const Class<MaterialHolder> s_Class;

    Ref<Renderer> Render;
    std::vector<Use<Material>> Mats;
};
