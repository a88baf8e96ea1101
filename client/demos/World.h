#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// For controls and clips of a scene: how fast time goes. It stays so when the scene is left.
class World final : public Behaviour {
public:
    void ChangeTime(float scale);

private:
    static const Class<World> s_Class;
};
