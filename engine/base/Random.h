#pragma once

#include "engine/math/Vector.h"

#include <cstdint>

// The random source of the game's native code. The same seed gives the same numbers on every machine; several values of one call
// are drawn in the order x, y, z. Main thread only; nothing secret may come from it.
namespace Random {

void Seed(std::uint64_t seed);

int Integer(int low, int high);          // low is included, high isn't; returns low when high isn't larger
float Float(float low, float high);      // both included
Vector2 InsideUnitCircle();
Vector3 InsideUnitSphere();
Vector3 OnUnitSphere();

}  // namespace Random
