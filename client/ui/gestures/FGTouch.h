#pragma once

#include "engine/input/Input.h"
#include "engine/math/Vector.h"

#include <memory>
#include <string>
#include <vector>

// A finger as recognizers see it. Each finger number has one record during the whole run: by it, a recognizer finds its
// finger again in later frames. Positions are pixels from the bottom left.
struct FGTouch {
    explicit FGTouch(int fingerId) : fingerId(fingerId) {}

    const int fingerId;
    Vector2 position;
    Vector2 startPosition;  // where it landed
    Vector2 deltaPosition;  // since the last frame
    float deltaTime = 0;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Ended;  // never Canceled: such a finger has ended, too

    Vector2 previousPosition() const { return position - deltaPosition; }
    FGTouch& populateWithTouch(const Touch& touch);
};

using FGTouches = std::vector<std::shared_ptr<FGTouch>>;

std::string ToText(const FGTouch& touch);
