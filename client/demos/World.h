#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Lets controls and clips of a scene change how fast time goes. The time scale stays when the scene is left.
class World final : public Behaviour {
public:
    void ChangeTime(float scale);

private:
    static const Class<World> s_Class;
};
