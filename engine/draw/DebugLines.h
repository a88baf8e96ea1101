#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"

#include <vector>

// Lines in the scene for whoever develops it. Each is seen for one frame, one pixel wide and behind what stands before it,
// by every camera that shows the layer "Default".
namespace DebugLines {

struct Line {
    Vector3 From, To;
    Color Look;
};

void Draw(const Vector3& from, const Vector3& to, const Color& color = Color::White);
const std::vector<Line>& OfFrame();

}  // namespace DebugLines
