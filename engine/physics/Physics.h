#pragma once

#include "engine/math/Ray.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

class Collider;
class SceneObject;
template <class T> class Class;

// Where a ray met a collider.
struct RayHit {
    Ref<Collider> Target;
    Ref<SceneObject> Object;  // the object of the collider
    Vector3 Point;            // in world space
    float Distance = 0;       // from the start of the ray

private:
    static const Class<RayHit> s_Class;
};

// Sends rays into the scene. They hit enabled colliders on active objects where these are at this moment, also
// triggers, but not a sphere, box or capsule in which the ray starts. `layers` is a mask, such as Layers.MaskOfNames("Water"); without one,
// rays hit all layers but IgnoredByRays.
class Physics {
public:
    static constexpr std::uint32_t DefaultLayers = ~(1u << 2);  // all but Layers::IgnoredByRays
    static constexpr float Endless = std::numeric_limits<float>::infinity();

    // The nearest hit, if any.
    static std::optional<RayHit> Raycast(const Ray& ray, float maxDistance = Endless, std::uint32_t layers = DefaultLayers);
    // All hits, one for each collider, in no particular order.
    static std::vector<RayHit> RaycastAll(const Ray& ray, float maxDistance = Endless, std::uint32_t layers = DefaultLayers);

    // Called by the main loop after the OnPhysicsStep hooks: moves the bodies by one step, then calls the trigger handlers.
    static void Step();

private:
    static const Class<Physics> s_Class;
};
