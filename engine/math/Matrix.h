#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

// Column vectors, column-major: element (row, column) is m[column * 4 + row].
struct Matrix {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};
