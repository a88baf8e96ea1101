/*
 * Works out how a camera's view looks when mirrored at a plane, and draws the scene that way with
 * a second camera. Render sets the help camera's view first, because the clip plane is then
 * computed from that view. A flag is up while the help camera draws, and the hooks of mirrors and
 * water return early when they see it.
 */
#include "client/looks/Reflection.h"

#include "engine/base/Restore.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/object/Transform.h"

namespace {
bool s_IsRendering = false;
}

bool Reflection::IsRendering() { return s_IsRendering; }

// For the plane (0, 1, 0, -3), at height 3, the second row becomes (0, -1, 0, 6): a point at
// height 5 lands at 1.
Matrix Reflection::BuildReflectionMatrix(const Vector4& plane) {
    const float normal[] = {plane.x, plane.y, plane.z};
    Matrix mirror;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column)
            mirror(row, column) = (row == column ? 1.0f : 0.0f) - 2 * normal[row] * normal[column];
        mirror(row, 3) = -2 * plane.w * normal[row];
    }
    return mirror;
}

Vector4 Reflection::ClipPlaneInCameraSpace(const Camera& camera, const Vector3& position, const Vector3& normal, float sideSign,
                                           float clipPlaneOffset) {
    const Matrix view = camera.View();
    const Vector3 place = view.ProjectPoint(position + normal * clipPlaneOffset);
    const Vector3 seen = view.Vector(normal).Normalized() * sideSign;
    return {seen.x, seen.y, seen.z, -Dot(place, seen)};
}

void Reflection::Render(const Camera& camera, Camera& help, const Vector3& position, const Vector3& normal, float clipPlaneOffset) {
    // The offset moves the plane along the normal: at height 2 with an offset of 0.07, d is -2.07,
    // so points are mirrored at height 2.07.
    const Matrix mirror = BuildReflectionMatrix({normal.x, normal.y, normal.z, -Dot(normal, position) - clipPlaneOffset});
    const Transform& eye = camera.GetTransform();
    help.SetView(camera.View() * mirror);
    help.SetProjection(camera.ObliqueProjection(ClipPlaneInCameraSpace(help, position, normal, 1, clipPlaneOffset)));
    help.GetTransform().SetPosition(mirror.ProjectPoint(eye.Position()));
    const Vector3 angles = eye.EulerAngles();
    help.GetTransform().SetEulerAngles({-angles.x, angles.y, angles.z});

    const Restore rendering(s_IsRendering, true);
    // Mirroring reverses the winding of triangles. Without the switch, front faces would be culled
    // and back faces drawn.
    const Restore culling(RenderSettings::InvertCulling, !RenderSettings::InvertCulling);
    help.Render();
}
