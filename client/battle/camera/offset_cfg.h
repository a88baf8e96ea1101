#pragma once

#include "engine/math/Vector.h"

template <class T> class Class;

// Where the battle's camera stands to what it looks at, and how soon it gets there.
struct offset_cfg {
    Vector3 vectorOffset;      // from the camera, as it is turned, to what it looks at
    Vector3 rotationOffset;    // degrees, added to the target's own
    float vectorSmooth = 0;    // seconds that the camera needs for its way
    float rotationSmooth = 0;  // seconds that it needs to turn, about

private:
    static const Class<offset_cfg> s_Class;
};
