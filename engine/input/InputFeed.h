#pragma once

#include "engine/input/Keyboard.h"
#include "engine/input/Pointers.h"
#include "engine/math/Vector.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// Where input comes in: from the window, from a trace, from a test. Takes effect at the next Input::BeginFrame, in the order
// of coming in. Positions are pixels from the bottom left of the screen.
namespace InputFeed {

// Fingers can have any numbers, as long as these differ.
void FingerDown(std::int64_t finger, Vector2 position);
void FingerMove(std::int64_t finger, Vector2 position);
void FingerUp(std::int64_t finger, std::optional<Vector2> position = {});  // null: where the finger is
void FingerCancel(std::int64_t finger);  // the system took the finger for itself: no click

void MouseMove(Vector2 position);
void MouseLeave();
void MouseDown(PointerButton button, Vector2 position);
void MouseUp(PointerButton button, std::optional<Vector2> position = {});
void MouseCancel();  // another window has taken the mouse: its buttons go up without a click
void MouseWheel(Vector2 steps);

// The event says which modifiers are held. Repeats of a held key reach Keyboard::TakeEvent and IsTyped, but not WasPressed.
void Key(const KeyEvent& event, bool isRepeat = false);
void Text(std::string_view utf8);
void Composition(std::string utf8);

void Axis(std::string name, float value);
void Acceleration(const Vector3& g);

// Any other change: the function is called at the next Input::BeginFrame, in order with all other input.
void Add(std::function<void()> change);
// A change by one finger, or by the mouse (PointerState::MouseSource). The function returns false when the change has to
// wait for the next frame. Then all later changes by the same pointer wait, too; the others go on.
void Add(std::int64_t pointer, std::function<bool()> change);
void Apply();  // called by Input::BeginFrame

}  // namespace InputFeed
