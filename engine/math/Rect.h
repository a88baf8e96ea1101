#pragma once

#include "engine/math/Vector.h"

// An area by its lower corner and size. Contains its lower edges, not its upper ones.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
};
