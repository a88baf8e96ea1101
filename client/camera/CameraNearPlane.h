#pragma once

#include "engine/math/Plane.h"

class Camera;

// The near plane of a camera, as it was when SetCamera was called last. ProjectPoint moves points from behind this plane onto it: a point
// behind the camera would get a mirrored position on the screen.
class CameraNearPlane {
public:
    CameraNearPlane() = default;
    explicit CameraNearPlane(const Camera& camera) { SetCamera(camera); }

    void SetCamera(const Camera& camera);
    // Moves a point that is behind the plane straight ahead onto it. Null for all other points.
    std::optional<Vector3> ProjectPoint(const Vector3& point) const;

    Plane NearPlane;  // its normal is the camera's forward direction
    Vector3 Center;
    Vector3 Forward;
};
