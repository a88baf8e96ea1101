#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

// Belongs beside each SkinnedMeshRenderer of a character that can evolve: the mesh's usual material, and the one that it has during the
// evolution. Both have to be set.
class EvolutionMaterial final : public Behaviour {
public:
    Use<Material> Normal;
    Use<Material> Evolution;  // its shader has a number that VantorCmtEvolutionMaterial changes

private:
    static const Class<EvolutionMaterial> s_Class;
};
