/*
 * Registers the component as a Behaviour, with its two materials as saved fields.
 */
#include "client/actors/EvolutionMaterial.h"

#include "engine/object/Class.h"

const Class<EvolutionMaterial> EvolutionMaterial::s_Class("EvolutionMaterial", [](Builder<EvolutionMaterial>& c) {
    c.Base<Behaviour>();
    c.Saved("Normal", &EvolutionMaterial::Normal);
    c.Saved("Evolution", &EvolutionMaterial::Evolution);
});
