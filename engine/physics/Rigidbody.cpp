/*
 * Turns forces into velocity and velocity into movement, one physics step at a time, while the
 * body is enabled and so on PhysicsWorld's list.
 */
#include "engine/physics/Rigidbody.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/PhysicsWorld.h"

void Rigidbody::SetMass(float mass) {
    // Zero, negative and NaN are ignored, as the mass is a divisor below.
    if (mass > 0)
        m_Mass = mass;
}

void Rigidbody::AddForce(const Vector3& force, ForceMode mode) {
    if (mode == ForceMode::Impulse)
        m_Velocity += force / m_Mass;
    else
        m_Force += force;
}

void Rigidbody::Step(float seconds) {
    // The exchange empties the force even while frozen: mass 2, force 10 and 0.02 seconds add 0.1
    // to the velocity, once.
    m_Velocity += std::exchange(m_Force, {}) / m_Mass * seconds;
    if (!m_IsFrozen && !Exactly(m_Velocity, Vector3::Zero))
        GetTransform().SetPosition(GetTransform().Position() + m_Velocity * seconds);
}

void Rigidbody::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void Rigidbody::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

static const Class<ForceMode> s_ForceMode("ForceMode");

const Class<Rigidbody> Rigidbody::s_Class("Rigidbody", [](Builder<Rigidbody>& c) {
    c.Base<Behaviour>();
    c.Field("Mass", &Rigidbody::m_Mass, &Rigidbody::SetMass);
    c.Field("Velocity", &Rigidbody::m_Velocity, &Rigidbody::SetVelocity);
    c.Field("IsFrozen", &Rigidbody::m_IsFrozen, &Rigidbody::SetFrozen);
    c.Function("AddForce", &Rigidbody::AddForce, Defaults(ForceMode::Force));
});
