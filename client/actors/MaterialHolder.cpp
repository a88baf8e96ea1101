/*
 * Puts one of a saved list of materials on a renderer, chosen by index.
 */
#include "client/actors/MaterialHolder.h"

#include "engine/object/Class.h"

void MaterialHolder::SetRenderMat(int index) {
    // The sign is tested before the cast, because -1 would become a huge std::size_t.
    if (Render && index >= 0 && static_cast<std::size_t>(index) < Mats.size())
        Render->SetSharedMaterial(Mats[static_cast<std::size_t>(index)].Get());
}

const Class<MaterialHolder> MaterialHolder::s_Class("MaterialHolder", [](Builder<MaterialHolder>& c) {
    c.Base<Behaviour>();
    c.Saved("Render", &MaterialHolder::Render);
    c.Saved("Mats", &MaterialHolder::Mats);
    c.Function("SetRenderMat", &MaterialHolder::SetRenderMat);
});
