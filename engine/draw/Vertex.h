#pragma once

#include "engine/math/Color32.h"
#include "engine/math/Vector.h"

#include <array>

// One corner of user-interface elements, sprites, particles and trails.
struct Vertex {
    Vector3 Position;
    Color32 Color;
    std::array<Vector2, 4> Uv;  // sets of texture coordinates; (0, 0) is the bottom left of a picture
    Vector3 Normal{0, 0, -1};
    Vector4 Tangent{1, 0, 0, -1};
};
