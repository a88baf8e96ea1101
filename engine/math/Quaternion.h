#pragma once

#include "engine/math/Vector.h"

// A rotation. The product a * b turns by b first. The all-zero value counts as no rotation.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;
};
