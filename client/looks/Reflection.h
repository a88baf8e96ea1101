#pragma once

#include "engine/math/Matrix.h"

class Camera;

// How a camera sees the scene in a flat surface. Planes are (a, b, c, d), with ax + by + cz + d = 0 on them, and a normal (a, b, c)
// of length 1 towards the side that is mirrored.
namespace Reflection {

// From each point to its mirror image.
Matrix BuildReflectionMatrix(const Vector4& plane);
// The plane through a point of the world, moved along its normal by the offset, in the camera's space.
Vector4 ClipPlaneInCameraSpace(const Camera& camera, const Vector3& position, const Vector3& normal, float sideSign, float clipPlaneOffset);

// Lets the help camera draw what the other one sees in the surface, with nothing of what lies behind it. The help camera ends up
// where the mirror image of the other one is.
//
// Mirrors and water that the help camera sees aren't drawn anew, but show their last picture: each has one for all cameras, and the
// camera that draws now still needs it.
void Render(const Camera& camera, Camera& help, const Vector3& position, const Vector3& normal, float clipPlaneOffset);

bool IsRendering();

}  // namespace Reflection
