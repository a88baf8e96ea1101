#pragma once

#include "engine/math/Matrix.h"

class Camera;

// How a camera sees the scene in a flat surface. Planes are (a, b, c, d), with ax + by + cz + d = 0 on them, and a normal (a, b, c)
// of length 1 towards the side that is mirrored.
namespace Reflection {

// Returns the matrix that turns each point into its mirror image.
Matrix BuildReflectionMatrix(const Vector4& plane);
// Returns, in the camera's space, the plane through a point of the world, moved along its normal by the offset. With -1 as sideSign, its
// normal points to the other side.
Vector4 ClipPlaneInCameraSpace(const Camera& camera, const Vector3& position, const Vector3& normal, float sideSign, float clipPlaneOffset);

// Lets the help camera draw what `camera` sees in the surface, without anything that lies behind the surface. The help camera ends up
// where the mirror image of `camera` is.
//
// Mirrors and water that the help camera sees aren't drawn anew, but show their last picture: each has one for all cameras, and the
// camera that draws now still needs it.
void Render(const Camera& camera, Camera& help, const Vector3& position, const Vector3& normal, float clipPlaneOffset);

bool IsRendering();

}  // namespace Reflection
