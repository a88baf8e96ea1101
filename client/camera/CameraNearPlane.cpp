/*
 * Measures the signed distance to the plane, positive in front; as Forward has length 1, a point 2
 * units behind moves exactly 2 units along it.
 */
#include "client/camera/CameraNearPlane.h"

#include "engine/draw/Camera.h"
#include "engine/object/Transform.h"

void CameraNearPlane::SetCamera(const Camera& camera) {
    Forward = camera.GetTransform().Forward();
    Center = camera.GetTransform().Position() + Forward * camera.Near();
    NearPlane = Plane(Forward, Center);
}

std::optional<Vector3> CameraNearPlane::ProjectPoint(const Vector3& point) const {
    const float behind = -NearPlane.DistanceTo(point);
    return behind > 0 ? std::optional(point + Forward * behind) : std::nullopt;
}
