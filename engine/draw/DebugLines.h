#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"

#include <vector>

// Lines in the scene, for developers. Each is drawn for one frame, one pixel wide, by every camera that shows the layer
// "Default" and has no replacement shader. Opaque models in front of a line hide it.
namespace DebugLines {

struct Line {
    Vector3 From, To;
    Color Look;
};

void Draw(const Vector3& from, const Vector3& to, const Color& color = Color::White);
const std::vector<Line>& OfFrame();

}  // namespace DebugLines
