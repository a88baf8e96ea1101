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
    Ref<SceneObject> Object;  // that the collider is on
    Vector3 Point;
    float Distance = 0;

private:
    static const Class<RayHit> s_Class;
};

// Looks into the scene. Enabled colliders on active objects are found where they are at this moment, triggers too; one that
// the ray starts in is not.
class Physics {
public:
    static constexpr std::uint32_t DefaultLayers = ~(1u << 2);  // all but Layers::IgnoredByRays
    static constexpr float Endless = std::numeric_limits<float>::infinity();

    // The nearest hit, if any.
    static std::optional<RayHit> Raycast(const Ray& ray, float maxDistance = Endless, std::uint32_t layers = DefaultLayers);
    // All of them, one for each collider, in no order.
    static std::vector<RayHit> RaycastAll(const Ray& ray, float maxDistance = Endless, std::uint32_t layers = DefaultLayers);

    // The main loop's part, after the physics hooks: bodies move on by one step, then triggers tell.
    static void Step();

private:
    static const Class<Physics> s_Class;
};
