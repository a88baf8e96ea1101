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

    // Of a world position.
    virtual bool Contains(Vector2 point) const = 0;
    // How far on the way from one point to another it is met, 0 to 1: 0 from inside.
    virtual std::optional<float> Meet(Vector2 from, Vector2 to) const = 0;

    static const std::vector<Collider2D*>& Enabled() { return s_Enabled; }  // the last one switched on at the end

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<Collider2D> s_Class;
    static inline std::vector<Collider2D*> s_Enabled;

    Vector2 m_Offset;
};
