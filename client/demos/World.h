#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Lets UI controls and animation clips of a scene set the time scale, which stays when the scene is left.
class World final : public Behaviour {
public:
    void ChangeTime(float scale);

private:
    static const Class<World> s_Class;
};
