/*
 * Keeps the input that the game reads during a frame, and renews it in BeginFrame. Contacts that
 * ended are cleared up first; then the queued changes are applied to PointerState and Keyboard,
 * and ShowTouches turns the contacts into the list of touches. Because that list and the pointer's
 * position are stored, they stay the same until the next BeginFrame. The classes at the end offer
 * these functions to scripts.
 */
#include "engine/input/Input.h"

#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/input/InputTrace.h"
#include "engine/input/Keyboard.h"
#include "engine/input/PointerState.h"
#include "engine/input/Pointers.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <utility>

namespace {

std::vector<Touch> s_Touches;
Vector2 s_PointerPosition;
Vector3 s_Acceleration{0, -1, 0};
// std::less<> lets Axis search by a string_view without making a string.
std::map<std::string, float, std::less<>> s_Axes;
std::optional<InputTrace> s_Trace;

void ShowTouches() {
    s_Touches.clear();
    for (Contact& contact : PointerState::Contacts) {
        Touch& touch = contact.Shown;
        touch.DeltaTime = contact.IsNew ? 0 : Clock::UnscaledDeltaTime();
        // In its first frame, a contact is shown as it was created, with Began. Later, Shown
        // follows Position: at x 108 after 100, DeltaPosition.x is 8 and the phase is Moved.
        if (!contact.IsNew) {
            // Has to come before the next line, while touch.Position is still that of the last
            // frame.
            touch.DeltaPosition = contact.Position - touch.Position;
            touch.Position = contact.Position;
            touch.Phase = contact.IsUp                       ? contact.IsCanceled ? TouchPhase::Canceled : TouchPhase::Ended
                          : Exactly(touch.DeltaPosition, {}) ? TouchPhase::Stationary
                                                             : TouchPhase::Moved;
        }
        // InputFeed presses fingers as Left, so this leaves out only the mouse's other buttons.
        if (contact.Button == PointerButton::Left)
            s_Touches.push_back(touch);
    }
    if (!s_Touches.empty())
        s_PointerPosition = s_Touches.front().Position;
    else if (PointerState::Mouse)
        s_PointerPosition = *PointerState::Mouse;
}

}  // namespace

void Input::Play(InputTrace trace) { s_Trace = std::move(trace); }

void Input::BeginFrame() {
    PointerState::ForgetLastFrame();
    // The trace puts its input into InputFeed's queue, so it has to play before Apply to count in
    // this frame.
    if (s_Trace)
        s_Trace->Play(Clock::FrameCount());
    Keyboard::BeginFrame();
    InputFeed::Apply();
    ShowTouches();
    ShowPointers();
}

const std::vector<Touch>& Input::Touches() { return s_Touches; }

bool Input::WasPressed() { return !s_Touches.empty() && s_Touches.front().Phase == TouchPhase::Began; }
// Canceled has a higher value than Ended, so the comparison covers both.
bool Input::WasReleased() { return !s_Touches.empty() && s_Touches.front().Phase >= TouchPhase::Ended; }

bool Input::IsMouseHeld() {
    const Contact* const button = PointerState::Find(PointerState::MouseSource, PointerButton::Left);
    return button && !button->IsOver();
}

Vector2 Input::PointerPosition() { return s_PointerPosition; }

float Input::Axis(std::string_view name) {
    const auto found = s_Axes.find(name);
    return found == s_Axes.end() ? 0 : found->second;
}

void Input::SetAxis(std::string_view name, float value) {
    // std::clamp would let NaN through, because each comparison with it is false.
    s_Axes.insert_or_assign(std::string(name), std::isnan(value) ? 0 : std::clamp(value, -1.0f, 1.0f));
}

Vector3 Input::Acceleration() { return s_Acceleration; }
void Input::SetAcceleration(const Vector3& g) { s_Acceleration = g; }

const Class<Touch> Touch::s_Class("Touch", [](Builder<Touch>& c) {
    c.Variable("FingerId", &Touch::FingerId);
    c.Variable("Position", &Touch::Position);
    c.Variable("DeltaPosition", &Touch::DeltaPosition);
    c.Variable("DeltaTime", &Touch::DeltaTime);
    c.Variable("TapCount", &Touch::TapCount);
    c.Variable("Phase", &Touch::Phase);
});

namespace {

const Class<TouchPhase> s_PhaseClass("TouchPhase");

// Input is a namespace, but Class needs a type as its parameter.
struct ForScripts {};

const Class<ForScripts> s_InputClass("Input", [](Builder<ForScripts>& c) {
    c.Property("Touches", &Input::Touches);
    c.Property("PointerPosition", &Input::PointerPosition);
    c.Property("Acceleration", &Input::Acceleration);
    c.Function("WasPressed", &Input::WasPressed);
    c.Function("WasReleased", &Input::WasReleased);
    c.Function("IsMouseHeld", &Input::IsMouseHeld);
    c.Function("Axis", &Input::Axis);
    c.Function("SetAxis", &Input::SetAxis);
});

}  // namespace
