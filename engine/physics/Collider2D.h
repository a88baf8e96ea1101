#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <optional>
#include <vector>

template <class T> class Class;

// An area in the x-y plane of the world, for pointers and panels. The z coordinate doesn't matter. Only Physics2D finds
// such areas: rays of Physics and triggers don't.
class Collider2D : public Behaviour {
public:
    Vector2 Offset() const { return m_Offset; }  // from the object to the middle of the area, in the object's space
    void SetOffset(Vector2 offset) { m_Offset = offset; }

    // Whether this world position is inside.
    virtual bool Contains(Vector2 point) const = 0;
    // Returns where the line between two points first meets the area: 0 is its start, 1 its end. 0 if the line starts
    // inside, std::nullopt if it misses the area.
    virtual std::optional<float> Meet(Vector2 from, Vector2 to) const = 0;

    static const std::vector<Collider2D*>& Enabled() { return s_Enabled; }  // in the order of enabling

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<Collider2D> s_Class;
    static inline std::vector<Collider2D*> s_Enabled;

    Vector2 m_Offset;
};
