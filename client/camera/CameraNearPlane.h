#pragma once

#include "engine/math/Plane.h"

class Camera;

// Where a camera begins to see, as it stood when SetCamera was called last. For what lies behind it, which has no place of its own in
// the picture.
class CameraNearPlane {
public:
    CameraNearPlane() = default;
    explicit CameraNearPlane(const Camera& camera) { SetCamera(camera); }

    void SetCamera(const Camera& camera);
    // Straight ahead from there, on the plane. Nothing for a point that isn't behind it.
    std::optional<Vector3> ProjectPoint(const Vector3& point) const;

    Plane NearPlane;  // looks forward
    Vector3 Center;
    Vector3 Forward;
};
