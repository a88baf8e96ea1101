/*
 * Rebuilds the list of pointers from PointerState each time ShowPointers runs; Pointers hands out
 * that same list, so its contents change with the next call. The mouse gets an entry of its own
 * only while no left contact, finger or button, is listed.
 */
#include "engine/input/Pointers.h"

#include "engine/input/PointerState.h"

static std::vector<PointerInput> s_Pointers;

const std::vector<PointerInput>& Input::Pointers() { return s_Pointers; }

void Input::ShowPointers() {
    s_Pointers.clear();
    bool isMouseFree = PointerState::Mouse.has_value();
    for (const Contact& contact : PointerState::Contacts) {
        if (contact.IsUp && !contact.WentUp)
            continue;  // pressed and released within one frame: the last frame has shown both
        // Only the left button carries the wheel's steps; with just the right button held, they go
        // to the mouse's own entry below.
        const bool isMouse = contact.Source == PointerState::MouseSource && contact.Button == PointerButton::Left;
        if (contact.Button == PointerButton::Left)
            isMouseFree = false;
        s_Pointers.push_back(
            {.Id = contact.Shown.FingerId,
             .Button = contact.Button,
             .WentDown = contact.IsNew,
             .WentUp = contact.WentUp,
             .IsCanceled = contact.IsCanceled,
             .Hovers = isMouse && PointerState::Mouse,
             .PressPosition = contact.PressPosition,
             .Position = contact.Position,
             .Scroll = isMouse ? PointerState::Scroll : Vector2()});
    }
    if (isMouseFree)
        s_Pointers.push_back({.Hovers = true, .Position = *PointerState::Mouse, .Scroll = PointerState::Scroll});
}
