#pragma once

#include "engine/math/Vector.h"

#include <vector>

enum class PointerButton : int { Left = 0, Right = 1, Middle = 2 };

// What one pointer did since the last frame, for the event system: a finger, a mouse button that is held, or the mouse.
struct PointerInput {
    int Id = 0;               // Touch::FingerId, also for the left button; below 0 for other buttons; 0 for the mouse alone
    PointerButton Button = PointerButton::Left;
    bool WentDown = false;
    bool WentUp = false;      // with WentDown: pressed and released within one frame
    bool IsCanceled = false;  // went up because the system took the pointer away: no click
    bool Hovers = false;      // the mouse alone or its left button, within the window: stays over objects when released
    Vector2 PressPosition;    // where it went down
    Vector2 Position;         // where it is now
    Vector2 Scroll;           // steps of the wheel
};

namespace Input {

const std::vector<PointerInput>& Pointers();
void ShowPointers();  // called by BeginFrame

}  // namespace Input
