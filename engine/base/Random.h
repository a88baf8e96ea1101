#pragma once

#include "engine/math/Vector.h"

#include <cstdint>

// The one random source of the program. The same seed gives the same numbers on every machine; several values of one call
// are drawn in the order x, y, z. Main thread only; nothing secret may come from it.
namespace Random {

void Seed(std::uint64_t seed);

int Integer(int low, int high);          // low included, high not; low when there is nothing between them
float Float(float low, float high);      // both included
Vector2 InsideUnitCircle();
Vector3 InsideUnitSphere();
Vector3 OnUnitSphere();

}  // namespace Random
