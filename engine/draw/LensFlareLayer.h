#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// A component that scene files may have on cameras. Nothing is drawn for it.
class LensFlareLayer : public Behaviour {
private:
    static const Class<LensFlareLayer> s_Class;
};
