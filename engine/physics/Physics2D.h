#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <cstdint>

class Collider2D;
template <class T> class Class;

// Where a line met a Collider2D. If it met none, the target is nothing and the point (0, 0).
struct LineHit2D {
    Ref<Collider2D> Target;
    Vector2 Point;
    float Distance = 0;  // from the start of the line

private:
    static const Class<LineHit2D> s_Class;
};

// Looks for Collider2Ds, which lie in the x-y plane of the world. `layers` is a mask, such as Layers.MaskOfNames("UI").
class Physics2D {
public:
    // The collider that contains the point; of several, the one that was enabled last. Nothing when there is none.
    static Collider2D* OverlapPoint(Vector2 point, std::uint32_t layers);
    // Where the line from one point to another first meets a collider.
    static LineHit2D Linecast(Vector2 from, Vector2 to, std::uint32_t layers);

private:
    static const Class<Physics2D> s_Class;
};
