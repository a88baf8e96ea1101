#pragma once

#include "engine/object/Behaviour.h"

// Stores a number for scripts, for instance how much of an area is seen on its map. The client itself doesn't use the number.
class DungeonMapPect final : public Behaviour {
public:
    float AreaPect() const { return m_AreaPect; }

private:
    static const Class<DungeonMapPect> s_Class;

    float m_AreaPect = -1;
};
