#pragma once

#include "engine/math/Vector.h"

#include <vector>

enum class PointerButton : int { Left = 0, Right = 1, Middle = 2 };

// What one pointer did since the last frame, for the event system: a finger, a mouse button that is held, or the mouse.
struct PointerInput {
    int Id = 0;               // a finger's own; the left mouse button is a finger, and the mouse by itself is finger 0
    PointerButton Button = PointerButton::Left;
    bool WentDown = false;
    bool WentUp = false;      // both: it was quicker than a frame
    bool IsCanceled = false;  // went up because the system took it away: no click
    bool Hovers = false;      // a mouse: it is on something also while nothing is pressed
    Vector2 PressPosition;    // where it went down
    Vector2 Position;         // where it is now
    Vector2 Scroll;           // steps of the wheel
};

namespace Input {

const std::vector<PointerInput>& Pointers();
void ShowPointers();  // by BeginFrame

}  // namespace Input
