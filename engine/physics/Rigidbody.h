#pragma once

#include "engine/object/Behaviour.h"

#include "engine/math/Vector.h"

template <class T> class Class;

enum class ForceMode : int { Force = 0, Impulse = 1 };

// Marks an object as one that moves, so that triggers notice its colliders and those of its descendants, and moves it
// by its velocity. There is no gravity and no collision: bodies pass through each other.
class Rigidbody : public Behaviour {
public:
    float Mass() const { return m_Mass; }
    void SetMass(float mass);                               // above 0
    const Vector3& Velocity() const { return m_Velocity; }  // in units a second, in world space
    void SetVelocity(const Vector3& velocity) { m_Velocity = velocity; }
    // While true, the velocity doesn't move the object. Its transform can still be set.
    bool IsFrozen() const { return m_IsFrozen; }
    void SetFrozen(bool frozen) { m_IsFrozen = frozen; }

    // A force acts over the next physics step, an impulse at once: it changes the velocity by impulse / mass.
    void AddForce(const Vector3& force, ForceMode mode = ForceMode::Force);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;

    static const Class<Rigidbody> s_Class;

    void Step(float seconds);

    float m_Mass = 1;
    Vector3 m_Velocity, m_Force;
    bool m_IsFrozen = false;
};
