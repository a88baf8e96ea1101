/*
 * Looks for a titled place first and casts a ray only without one, so maxDistance and layers don't
 * limit titled places.
 */
#include "client/scenes/SceneTouch.h"

#include "client/actors/BubbleInfo.h"
#include "engine/draw/Camera.h"
#include "engine/object/SceneObject.h"

std::optional<RayHit> SceneTouch::At(Vector2 pixel, const Camera& camera, float maxDistance, std::uint32_t layers) {
    const auto titled = BubbleInfo::TitledPlaceAt(pixel, camera);
    return titled ? titled : Physics::Raycast(camera.ScreenPointToRay(pixel), maxDistance, layers);
}
