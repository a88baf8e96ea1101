/*
 * Applies gravity between all started bodies. OnStarted enters each body in the shared list
 * Bodies, and in a physics step each one goes through that list and pulls only itself; the
 * opposite pull comes from the other body's own step.
 */
#include "client/demos/Body.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Rigidbody.h"

namespace {

constexpr float GravityConstant = 600;

}  // namespace

void Body::OnStarted() {
    Bodies.push_back(this);
    m_Rb = GetSceneObject().GetComponent<Rigidbody>();
}

void Body::OnPhysicsStep() {
    // Has to come before the loop, which reads other->m_Rb without testing other for null.
    std::erase_if(Bodies, [](const Ref<Body>& body) { return !body; });  // those that were destroyed, for instance with their scene
    if (!m_Rb)
        return;
    for (const Ref<Body>& other : Bodies) {
        if (other.Get() == this || !other->m_Rb)
            continue;
        const Vector3 from = GetTransform().Position(), to = other->GetTransform().Position();
        const Vector3 direction = (to - from).Normalized();
        if (Exactly(direction, Vector3::Zero))
            continue;  // at the same place, there is no direction to pull
        const float distance = Distance(from, to);
        // Masses of 2 and 3 at a distance of 10 give 2 * 3 / 100 * 600 = 36, before the step
        // length is multiplied in.
        const float strength = m_Rb->Mass() * other->m_Rb->Mass() / (distance * distance) * GravityConstant;
        m_Rb->AddForce(direction * strength * Clock::PhysicsStep());
    }
}

Rigidbody* Body::rb() const { return m_Rb.Get(); }

const Class<Body> Body::s_Class("Body", [](Builder<Body>& c) {
    c.Base<Behaviour>();
    c.Variable("Bodies", &Body::Bodies);
    c.Property("rb", &Body::rb);
});
