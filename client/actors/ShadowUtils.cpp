/*
 * Fits an orthographic camera around a box by measuring the box along the camera's own axes.
 */
#include "client/actors/ShadowUtils.h"

#include "engine/draw/Camera.h"
#include "engine/math/Bounds.h"
#include "engine/object/Transform.h"

#include <cmath>

void ShadowUtils::SetLightCamera(const Bounds& box, Camera& camera) {
    Transform& eye = camera.GetTransform();
    const auto halfSizeAlong = [&box](const Vector3& axis) {
        // Extents are half sizes. With extents (1, 2, 3), the axis (0.6, 0, 0.8) gives 0.6 + 2.4 =
        // 3.
        return Dot({std::abs(axis.x), std::abs(axis.y), std::abs(axis.z)}, box.Extents);
    };
    const float width = halfSizeAlong(eye.Right()), height = halfSizeAlong(eye.Up()), depth = halfSizeAlong(eye.Forward());
    // The camera stands back by the half depth, so the box reaches from distance 0 to 2 * depth.
    eye.SetPosition(box.Center - eye.Forward() * depth);
    camera.SetOrthographic(true);
    // A flat box would otherwise lead to a division by zero or an empty view.
    camera.SetAspect(width > 0 && height > 0 ? width / height : 1);
    camera.SetOrthographicSize(height > 0 ? height : 1);
    camera.SetNear(0);
    camera.SetFar(depth > 0 ? 2 * depth : 0.1f);
}
