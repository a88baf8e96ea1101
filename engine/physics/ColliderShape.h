#pragma once

#include "engine/math/Vector.h"

class Mesh;

// What a collider looks like at the scale of its object, before it is turned and put in its place.
struct ColliderShape {
    enum class Kind { None, Sphere, Box, Capsule, Triangles };

    Kind What = Kind::None;
    Vector3 Center;                  // as the object has it, unscaled
    Vector3 HalfSize;                // of a box
    float Radius = 0;                // of a sphere or capsule
    float HalfLine = 0;              // of a capsule: half the distance between the centres of its ends
    const Mesh* Triangles = nullptr;
};
