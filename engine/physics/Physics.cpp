/*
 * Passes rays and steps on to the physics world. As long as no collider or other caller has made
 * one, rays hit nothing and a step does nothing, and no world is created just to find that out.
 */
#include "engine/physics/Physics.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

std::optional<RayHit> Physics::Raycast(const Ray& ray, float maxDistance, std::uint32_t layers) {
    return PhysicsWorld::Exists() ? PhysicsWorld::Get().Raycast(ray, maxDistance, layers) : std::nullopt;
}

std::vector<RayHit> Physics::RaycastAll(const Ray& ray, float maxDistance, std::uint32_t layers) {
    return PhysicsWorld::Exists() ? PhysicsWorld::Get().RaycastAll(ray, maxDistance, layers) : std::vector<RayHit>();
}

void Physics::Step() {
    if (!PhysicsWorld::Exists())
        return;
    // The bodies move first, so that the contacts are found at their new places.
    PhysicsWorld::Get().MoveBodies(Clock::PhysicsStep());
    PhysicsWorld::Get().TellTriggers();
}

const Class<RayHit> RayHit::s_Class("RayHit", [](Builder<RayHit>& c) {
    c.Variable("Target", &RayHit::Target);
    c.Variable("Object", &RayHit::Object);
    c.Variable("Point", &RayHit::Point);
    c.Variable("Distance", &RayHit::Distance);
});

const Class<Physics> Physics::s_Class("Physics", [](Builder<Physics>& c) {
    // The defaults are given again here, since a pointer to a function doesn't carry its default
    // arguments.
    c.Function("Raycast", &Physics::Raycast, Defaults(Physics::Endless, Physics::DefaultLayers));
    c.Function("RaycastAll", &Physics::RaycastAll, Defaults(Physics::Endless, Physics::DefaultLayers));
});
