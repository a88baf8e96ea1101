#pragma once

#include "engine/object/Behaviour.h"
#include "engine/physics/ColliderShape.h"

class Rigidbody;
template <class T> class Class;

// A volume that rays and triggers meet. It follows its object's place and scale at every moment: what was moved is met where
// it is now. One without a finite size is met by nothing.
class Collider : public Behaviour {
public:
    // A trigger tells who enters, stays in and leaves it; see TriggerHandlers.h. Rays hit it like any other.
    bool IsTrigger() const { return m_IsTrigger; }
    void SetIsTrigger(bool trigger) { m_IsTrigger = trigger; }

    // The Rigidbody that moves it: on its own object or the nearest ancestor. Nothing for a collider that stands still.
    Rigidbody* Body() const;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    // To be called after a change of the collider's own size or place.
    void ShapeChanged();

private:
    friend class PhysicsWorld;

    static const Class<Collider> s_Class;

    virtual ColliderShape ShapeAt(const Vector3& worldScale) const = 0;

    bool m_IsTrigger = false;
    int m_Place = -1;  // index among the physics world's entries; -1: not there
};
