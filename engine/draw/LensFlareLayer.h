#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// On a camera's object. Scenes carry it; nothing is drawn for it.
class LensFlareLayer : public Behaviour {
private:
    static const Class<LensFlareLayer> s_Class;
};
