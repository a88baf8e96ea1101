#pragma once

#include "engine/object/Behaviour.h"

// How much of an area there is to see on its map, for scripts to tell. What the number means is up to them.
class DungeonMapPect final : public Behaviour {
public:
    float AreaPect() const { return m_AreaPect; }

private:
    static const Class<DungeonMapPect> s_Class;

    float m_AreaPect = -1;
};
