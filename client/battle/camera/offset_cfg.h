#pragma once

#include "engine/math/Vector.h"

template <class T> class Class;

// Where the BattleCamera puts the camera, seen from what it looks at, and how soon it gets there.
struct offset_cfg {
    Vector3 vectorOffset;      // from the camera, as it is turned, to what it looks at
    Vector3 rotationOffset;    // degrees, added to the target's own
    float vectorSmooth = 0;    // seconds that the camera needs for its way
    float rotationSmooth = 0;  // about how many seconds it needs to turn

private:
    static const Class<offset_cfg> s_Class;
};
