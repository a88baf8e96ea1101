#pragma once

#include "engine/math/Vector.h"

class Mesh;

// A collider's shape, with the scale of its object, but not yet rotated and moved to its place in the world.
struct ColliderShape {
    enum class Kind { None, Sphere, Box, Capsule, Triangles };

    Kind What = Kind::None;
    Vector3 Center;                  // in the object's local space, unscaled
    Vector3 HalfSize;                // of a box
    float Radius = 0;                // of a sphere or capsule
    float HalfLine = 0;              // of a capsule: half the distance between the centres of its ends
    const Mesh* Triangles = nullptr;  // unscaled
};
