/*
 * Registers the component's one number, both as a saved field and as a property read through its
 * getter.
 */
#include "client/scenes/isle/DungeonMapPect.h"

#include "engine/object/Class.h"

const Class<DungeonMapPect> DungeonMapPect::s_Class("DungeonMapPect", [](Builder<DungeonMapPect>& c) {
    c.Base<Behaviour>();
    c.Saved("m_AreaPect", &DungeonMapPect::m_AreaPect);
    c.Property("AreaPect", &DungeonMapPect::AreaPect);  // the value of m_AreaPect
});
