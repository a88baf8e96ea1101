#pragma once

#include "engine/input/Input.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class SceneObject;

// A finger on the screen. Each finger number keeps the same record during the whole run, so that recognizers can follow a finger by its
// pointer. Positions are pixels from the bottom left.
struct FGTouch {
    explicit FGTouch(int fingerId) : fingerId(fingerId) {}

    const int fingerId;
    Vector2 position;
    Vector2 startPosition;  // where it landed
    float startTime = 0;    // when it landed, in seconds of game time
    float farthestMove = 0;  // the greatest distance from startPosition so far
    Vector2 deltaPosition;  // since the last frame
    float deltaTime = 0;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Ended;  // never Canceled: such a finger has ended, too

    // Whether the finger landed on the user interface, and the control that it selected there. If it landed there without selecting a
    // control, isOnVGUI_Obj is an object of the module in front (a part of the interface with its own ray caster): the foremost object in
    // the lower left corner of the screen, into which that module is taken to reach. Null if nothing is there, or if the module is
    // excluded. isOnVGUI has no value when the user interface was visible but couldn't be touched.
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
