/*
 * Enters a collider in the physics world while it is enabled, and passes on changes of its shape.
 */
#include "engine/physics/Collider.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Rigidbody.h"

Rigidbody* Collider::Body() const {
    // A disabled Rigidbody doesn't end the search; an enabled one further up still counts.
    for (const SceneObject* object = &GetSceneObject(); object; object = object->Parent())
        if (auto* const body = object->GetComponent<Rigidbody>(); body && body->IsActiveAndEnabled())
            return body;
    return nullptr;
}

void Collider::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

void Collider::ShapeChanged() {
    // Outside the world there is nothing to tell, as a new entry starts stale. The test also keeps
    // a setter from creating the world.
    if (m_Place >= 0)
        PhysicsWorld::Get().ShapeChanged(*this);
}

const Class<Collider> Collider::s_Class("Collider", [](Builder<Collider>& c) {
    c.Base<Behaviour>();
    c.Field("IsTrigger", &Collider::m_IsTrigger, &Collider::SetIsTrigger);
    c.Property("Body", &Collider::Body);
});
