#pragma once

#include "engine/object/Behaviour.h"
#include "engine/physics/ColliderShape.h"

class Rigidbody;
template <class T> class Class;

// A shape that rays hit and triggers notice. It follows its object's position, rotation and scale at once: when the
// object has just been moved, a ray hits the collider at its new place. A collider with an infinite size is ignored.
class Collider : public Behaviour {
public:
    // A trigger reports which colliders enter it, stay in it and leave it, if it or the other collider is part of a Rigidbody; see
    // TriggerHandlers.h. Some components get these reports, such as BgTrigger, but scripts get none directly. Rays hit triggers, too.
    bool IsTrigger() const { return m_IsTrigger; }
    void SetIsTrigger(bool trigger) { m_IsTrigger = trigger; }

    // The enabled Rigidbody that the collider is part of: on its own object, or else on the nearest ancestor that has
    // one. Nothing when there is none.
    Rigidbody* Body() const;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    // To be called after a change of the collider's own size or center.
    void ShapeChanged();

private:
    friend class PhysicsWorld;

    static const Class<Collider> s_Class;

    virtual ColliderShape ShapeAt(const Vector3& worldScale) const = 0;

    bool m_IsTrigger = false;
    int m_Place = -1;  // index among the physics world's entries; -1: not there
};
