#pragma once

#include "engine/math/Vector.h"

template <class T> class Class;

// Where the BattleCamera puts the camera, seen from what it looks at, and how soon it gets there.
struct offset_cfg {
    Vector3 vectorOffset;      // from the camera to what it looks at, turned by the target's LocalEulerAngles plus rotationOffset
    Vector3 rotationOffset;    // degrees, added to the target's LocalEulerAngles
    float vectorSmooth = 0;    // seconds until the camera has gone about 60 % of its way
    float rotationSmooth = 0;  // seconds until the camera has made about 60 % of its turn

private:
    static const Class<offset_cfg> s_Class;
};
