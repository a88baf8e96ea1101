#pragma once

#include "engine/input/Input.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class SceneObject;

// A finger as recognizers see it. Each finger number has one record during the whole run: by it, a recognizer finds its
// finger again in later frames. Positions are pixels from the bottom left.
struct FGTouch {
    explicit FGTouch(int fingerId) : fingerId(fingerId) {}

    const int fingerId;
    Vector2 position;
    Vector2 startPosition;  // where it landed
    float startTime = 0;    // and when, in seconds of game time
    float farthestMove = 0;  // how far from there it has been
    Vector2 deltaPosition;  // since the last frame
    float deltaTime = 0;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Ended;  // never Canceled: such a finger has ended, too

    // Whether it landed on the user interface, and what it touched there: nothing, when that belongs to an excluded module. Not known
    // while there is an interface that hears nothing.
    std::optional<bool> isOnVGUI;
    Ref<SceneObject> isOnVGUI_Obj;
    static inline std::vector<std::string> excludedUIModuleNames;

    Vector2 previousPosition() const { return position - deltaPosition; }
    FGTouch& populateWithTouch(const Touch& touch);

private:
    void checkTouchOverUI();
};

using FGTouches = std::vector<std::shared_ptr<FGTouch>>;

std::string ToText(const FGTouch& touch);
