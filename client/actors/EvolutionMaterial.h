#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

// On a mesh of a character that may evolve: what it wears every day, and meanwhile.
class EvolutionMaterial final : public Behaviour {
public:
    Use<Material> Normal;
    Use<Material> Evolution;  // with a number that VantorCmtEvolutionMaterial changes

private:
    static const Class<EvolutionMaterial> s_Class;
};
