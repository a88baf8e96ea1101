#pragma once

#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

// On a mesh of a character that can evolve: its usual material, and the one that it has during the evolution.
class EvolutionMaterial final : public Behaviour {
public:
    Use<Material> Normal;
    Use<Material> Evolution;  // its shader has a number that VantorCmtEvolutionMaterial changes

private:
    static const Class<EvolutionMaterial> s_Class;
};
