/*
 * Applies m_Force once as an impulse, or does nothing when the object has no Rigidbody. With a
 * mass of 2, a force of 10 changes the velocity by 5.
 */
#include "client/demos/StartForce.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Rigidbody.h"

void StartForce::OnStarted() {
    if (Rigidbody* const body = GetSceneObject().GetComponent<Rigidbody>())
        body->AddForce(m_Force, ForceMode::Impulse);
}

const Class<StartForce> StartForce::s_Class("StartForce", [](Builder<StartForce>& c) {
    c.Base<Behaviour>();
    c.Saved("force", &StartForce::m_Force);  // an impulse: it changes the velocity by force / mass
});
