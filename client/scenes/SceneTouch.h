#pragma once

#include "engine/physics/Physics.h"

class Camera;

// Finds what a finger touches in a scene: the place whose title is at this pixel, or else the first collider that a ray from the camera
// hits.
struct SceneTouch {
    static std::optional<RayHit> At(Vector2 pixel, const Camera& camera, float maxDistance = Physics::Endless,
                                    std::uint32_t layers = Physics::DefaultLayers);
};
