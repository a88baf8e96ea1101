#pragma once

#include "engine/physics/Physics.h"

class Camera;

// What a finger touches in a scene: a place by its title, or else what a ray meets first.
struct SceneTouch {
    static std::optional<RayHit> At(Vector2 pixel, const Camera& camera, float maxDistance = Physics::Endless,
                                    std::uint32_t layers = Physics::DefaultLayers);
};
