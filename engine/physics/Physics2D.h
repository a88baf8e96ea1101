#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <cstdint>

class Collider2D;
template <class T> class Class;

// Where a line met an area. Without one the point is (0, 0).
struct LineHit2D {
    Ref<Collider2D> Target;
    Vector2 Point;
    float Distance = 0;

private:
    static const Class<LineHit2D> s_Class;
};

// Looks at the areas in the x-y plane of the world.
class Physics2D {
public:
    // One that holds the point; of several, the one that was switched on last. None when there is none.
    static Collider2D* OverlapPoint(Vector2 point, std::uint32_t layers);
    // The first one on the way from one point to another.
    static LineHit2D Linecast(Vector2 from, Vector2 to, std::uint32_t layers);

private:
    static const Class<Physics2D> s_Class;
};
