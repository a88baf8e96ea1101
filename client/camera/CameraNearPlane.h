#pragma once

#include "engine/math/Plane.h"

class Camera;

// The near plane of a camera, as it stood when SetCamera was called last. It gives a place in the picture to points behind it, which
// have none of their own.
class CameraNearPlane {
public:
    CameraNearPlane() = default;
    explicit CameraNearPlane(const Camera& camera) { SetCamera(camera); }

    void SetCamera(const Camera& camera);
    // Moves a point that is behind the plane straight ahead onto it. Null for all other points.
    std::optional<Vector3> ProjectPoint(const Vector3& point) const;

    Plane NearPlane;  // looks forward
    Vector3 Center;
    Vector3 Forward;
};
