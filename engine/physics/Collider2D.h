#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <optional>
#include <vector>

template <class T> class Class;

// An area in the x-y plane of the world, for pointers and panels. Depth does not count, and neither rays nor triggers of the
// scene meet it.
class Collider2D : public Behaviour {
public:
    Vector2 Offset() const { return m_Offset; }
    void SetOffset(Vector2 offset) { m_Offset = offset; }

    // Whether this world position is inside.
    virtual bool Contains(Vector2 point) const = 0;
    // Where a line between two points first meets the area: 0 at its start, 1 at its end. 0 if it starts inside, none
    // if it misses.
    virtual std::optional<float> Meet(Vector2 from, Vector2 to) const = 0;

    static const std::vector<Collider2D*>& Enabled() { return s_Enabled; }  // in the order of enabling

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<Collider2D> s_Class;
    static inline std::vector<Collider2D*> s_Enabled;

    Vector2 m_Offset;
};
