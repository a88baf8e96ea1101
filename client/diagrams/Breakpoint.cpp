#include "client/diagrams/Breakpoint.h"

#include "client/diagrams/TreeItem.h"
#include "client/diagrams/VectorNode.h"

#include <cmath>

namespace VoronoiQuillon {

// The arc of a site (u, v) above a line at l is y = a ((x - u)^2 + v^2 - l^2) with a = 0.5 / (v - l).
bool Breakpoint::CalculateBreakpoint(float line) {
    const VectorNode &left = *m_LeftListEvent->GetNode(), &right = *m_RightListEvent->GetNode();
    const float x1 = left.x(), y1 = left.y(), x2 = right.x(), y2 = right.y();
    const float a1 = 0.5f / (y1 - line), a2 = 0.5f / (y2 - line), squared = line * line;
    const float c = a1 * ((y1 * y1 + x1 * x1) - squared) - a2 * ((y2 * y2 + x2 * x2) - squared);
    const float b = (a1 * x1 - a2 * x2) * -2;
    float x = -c / b;
    if (y1 != y2) {  // else both arcs are equally wide, and meet once
        const float a = a1 - a2, discriminant = b * b + (a * -4) * c;
        if (discriminant < 0)
            return false;
        x = (std::sqrt(discriminant) - b) / (a + a);  // of both intersections, the one where the left arc gives way to the right one
    }
    m_X = x;
    m_Y = (((x - x1) * (x - x1) + y1 * y1) - squared) * (1 / ((y1 - line) + (y1 - line)));
    return true;
}

}  // namespace VoronoiQuillon
