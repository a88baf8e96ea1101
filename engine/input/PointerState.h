#pragma once

#include "engine/input/Input.h"
#include "engine/input/Pointers.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

// A finger or mouse button from press to release.
struct Contact {
    std::int64_t Source;
    PointerButton Button;
    Touch Shown;  // the contact as the game sees it in this frame
    Vector2 PressPosition, Position;
    bool IsNew = true;
    bool IsUp = false, WentUp = false;  // WentUp: since the last frame
    bool IsCanceled = false;

    bool IsOver() const { return Shown.Phase >= TouchPhase::Ended; }
};

// The present state of fingers and mouse, which InputFeed changes. Input and Pointers show it once a frame. Internal to
// this folder.
class PointerState {
public:
    static constexpr std::int64_t MouseSource = std::numeric_limits<std::int64_t>::min();  // no finger has this number

    static inline std::vector<Contact> Contacts;  // in the order of landing
    static inline std::optional<Vector2> Mouse;   // none: there is no mouse, or it is outside of the window
    static inline Vector2 Scroll;

    static Contact* Find(std::int64_t source, PointerButton button);

    // Returns false when the press has to wait for the next frame: the last press by the same finger or button hasn't been shown
    // as ended yet.
    static bool Press(std::int64_t source, PointerButton button, Vector2 position);
    static void Move(std::int64_t source, Vector2 position);
    static void Release(std::int64_t source, PointerButton button, std::optional<Vector2> position, bool isCanceled = false);
    static void ForgetLastFrame();
};
