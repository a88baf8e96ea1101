#include "engine/input/Input.h"

#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/input/InputTrace.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Pointers.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <utility>

namespace {

constexpr std::int64_t MouseSource = std::numeric_limits<std::int64_t>::min();  // no finger has this number
constexpr float TapDistance = 40;  // pixels
constexpr double TapSeconds = 0.3;

// A finger or mouse button from press to release.
struct Contact {
    std::int64_t Source;
    PointerButton Button;
    Touch Shown;  // as of this frame
    Vector2 PressPosition, Position;
    bool IsNew = true;
    bool IsUp = false, WentUp = false;  // WentUp: since the last frame
    bool IsCanceled = false;

    bool IsOver() const { return Shown.Phase >= TouchPhase::Ended; }
};

std::vector<Contact> s_Contacts;  // in the order of landing
std::vector<Touch> s_Touches;
std::vector<PointerInput> s_Pointers;
std::optional<Vector2> s_Mouse;   // none: there is none, or it is elsewhere
Vector2 s_PointerPosition;
Vector2 s_Scroll;
std::map<std::string, float, std::less<>> s_Axes;
Vector3 s_Acceleration{0, -1, 0};
std::optional<InputTrace> s_Trace;

struct Tap {
    Vector2 Position;
    double Time = -1;
    int Count = 0;
} s_LastTap;

Contact* Find(std::int64_t source, PointerButton button) {
    for (Contact& contact : s_Contacts)
        if (contact.Source == source && contact.Button == button)
            return &contact;
    return nullptr;
}

int LowestFreeId() {
    int id = 0;
    while (std::ranges::any_of(s_Contacts, [id](const Contact& contact) { return contact.Shown.FingerId == id; }))
        ++id;
    return id;
}

int CountTap(Vector2 position) {
    const double now = Clock::ExactUnscaledTime();
    const bool isNext = s_LastTap.Time >= 0 && now - s_LastTap.Time <= TapSeconds &&
                        (position - s_LastTap.Position).Length() <= TapDistance;
    s_LastTap = {position, now, isNext ? s_LastTap.Count + 1 : 1};
    return s_LastTap.Count;
}

bool Press(std::int64_t source, PointerButton button, Vector2 position) {
    if (Contact* known = Find(source, button)) {
        if (known->IsUp)
            return false;  // the next press comes when the last one has said that it ended
        known->Position = position;
        return true;
    }
    Contact contact{.Source = source, .Button = button, .PressPosition = position, .Position = position};
    contact.Shown.Position = position;
    if (button == PointerButton::Left) {
        contact.Shown.FingerId = LowestFreeId();
        contact.Shown.TapCount = CountTap(position);
    } else {
        contact.Shown.FingerId = -1 - static_cast<int>(button);
    }
    s_Contacts.push_back(contact);
    return true;
}

void Move(std::int64_t source, Vector2 position) {
    for (Contact& contact : s_Contacts)
        if (contact.Source == source && !contact.IsUp)
            contact.Position = position;
}

void Release(std::int64_t source, PointerButton button, std::optional<Vector2> position, bool isCanceled = false) {
    Contact* const contact = Find(source, button);
    if (!contact || contact->IsUp)
        return;
    contact->Position = position.value_or(contact->Position);
    contact->IsUp = contact->WentUp = true;
    contact->IsCanceled = isCanceled;
}

void ForgetLastFrame() {
    std::erase_if(s_Contacts, [](const Contact& contact) { return contact.IsOver(); });
    for (Contact& contact : s_Contacts)
        contact.IsNew = contact.WentUp = false;
    s_Scroll = {};
}

void ShowTouches() {
    s_Touches.clear();
    for (Contact& contact : s_Contacts) {
        Touch& touch = contact.Shown;
        touch.DeltaTime = contact.IsNew ? 0 : Clock::UnscaledDeltaTime();
        if (!contact.IsNew) {
            touch.DeltaPosition = contact.Position - touch.Position;
            touch.Position = contact.Position;
            touch.Phase = contact.IsUp ? contact.IsCanceled ? TouchPhase::Canceled : TouchPhase::Ended
                          : Exactly(touch.DeltaPosition, {}) ? TouchPhase::Stationary
                                                             : TouchPhase::Moved;
        }
        if (contact.Button == PointerButton::Left)
            s_Touches.push_back(touch);
    }
    if (!s_Touches.empty())
        s_PointerPosition = s_Touches.front().Position;
    else if (s_Mouse)
        s_PointerPosition = *s_Mouse;
}

void ShowPointers() {
    s_Pointers.clear();
    bool isMouseFree = s_Mouse.has_value();
    for (const Contact& contact : s_Contacts) {
        if (contact.IsUp && !contact.WentUp)
            continue;  // quicker than a frame, and told in the last one
        const bool isMouse = contact.Source == MouseSource && contact.Button == PointerButton::Left;
        if (contact.Button == PointerButton::Left)
            isMouseFree = false;
        s_Pointers.push_back({.Id = contact.Shown.FingerId,
                              .Button = contact.Button,
                              .WentDown = contact.IsNew,
                              .WentUp = contact.WentUp,
                              .IsCanceled = contact.IsCanceled,
                              .Hovers = isMouse && s_Mouse,
                              .PressPosition = contact.PressPosition,
                              .Position = contact.Position,
                              .Scroll = isMouse ? s_Scroll : Vector2()});
    }
    if (isMouseFree)
        s_Pointers.push_back({.Hovers = true, .Position = *s_Mouse, .Scroll = s_Scroll});
}

}  // namespace

void Input::Play(InputTrace trace) { s_Trace = std::move(trace); }

void Input::BeginFrame() {
    ForgetLastFrame();
    if (s_Trace)
        s_Trace->Play(Clock::FrameCount());
    Keyboard::BeginFrame();
    InputFeed::Apply();
    ShowTouches();
    ShowPointers();
}

const std::vector<Touch>& Input::Touches() { return s_Touches; }
const std::vector<PointerInput>& Input::Pointers() { return s_Pointers; }

bool Input::WasPressed() { return !s_Touches.empty() && s_Touches.front().Phase == TouchPhase::Began; }
bool Input::WasReleased() { return !s_Touches.empty() && s_Touches.front().Phase >= TouchPhase::Ended; }

bool Input::IsMouseHeld() {
    const Contact* const button = Find(MouseSource, PointerButton::Left);
    return button && !button->IsOver();
}

Vector2 Input::PointerPosition() { return s_PointerPosition; }

float Input::Axis(std::string_view name) {
    const auto found = s_Axes.find(name);
    return found == s_Axes.end() ? 0 : found->second;
}

void Input::SetAxis(std::string_view name, float value) {
    s_Axes.insert_or_assign(std::string(name), std::isnan(value) ? 0 : std::clamp(value, -1.0f, 1.0f));
}

Vector3 Input::Acceleration() { return s_Acceleration; }

void InputFeed::FingerDown(std::int64_t finger, Vector2 position) {
    Add(finger, [=] { return Press(finger, PointerButton::Left, position); });
}

void InputFeed::FingerMove(std::int64_t finger, Vector2 position) {
    Add(finger, [=] { return Move(finger, position), true; });
}

void InputFeed::FingerUp(std::int64_t finger, std::optional<Vector2> position) {
    Add(finger, [=] { return Release(finger, PointerButton::Left, position), true; });
}

void InputFeed::FingerCancel(std::int64_t finger) {
    Add(finger, [=] { return Release(finger, PointerButton::Left, std::nullopt, true), true; });
}

void InputFeed::MouseMove(Vector2 position) {
    Add(MouseSource, [=] {
        s_Mouse = position;
        Move(MouseSource, position);
        return true;
    });
}

void InputFeed::MouseLeave() {
    Add(MouseSource, [] { return s_Mouse.reset(), true; });
}

void InputFeed::MouseDown(PointerButton button, Vector2 position) {
    Add(MouseSource, [=] {
        s_Mouse = position;
        return Press(MouseSource, button, position);
    });
}

void InputFeed::MouseUp(PointerButton button, std::optional<Vector2> position) {
    Add(MouseSource, [=] { return Release(MouseSource, button, position), true; });
}

void InputFeed::MouseWheel(Vector2 steps) {
    Add(MouseSource, [=] { return s_Scroll += steps, true; });
}

void InputFeed::Axis(std::string name, float value) {
    Add([name = std::move(name), value] { Input::SetAxis(name, value); });
}

void InputFeed::Acceleration(const Vector3& g) {
    Add([g] { s_Acceleration = g; });
}

const Class<Touch> Touch::s_Class("Touch", [](Builder<Touch>& c) {
    c.Variable("fingerId", &Touch::FingerId);
    c.Variable("position", &Touch::Position);
    c.Variable("deltaPosition", &Touch::DeltaPosition);
    c.Variable("deltaTime", &Touch::DeltaTime);
    c.Variable("tapCount", &Touch::TapCount);
    c.Variable("phase", &Touch::Phase);
});

namespace {

const Class<TouchPhase> s_PhaseClass("TouchPhase", [](Builder<TouchPhase>& c) {
    c.Value("Began", TouchPhase::Began);
    c.Value("Moved", TouchPhase::Moved);
    c.Value("Stationary", TouchPhase::Stationary);
    c.Value("Ended", TouchPhase::Ended);
    c.Value("Canceled", TouchPhase::Canceled);
});

struct ForScripts {};

const Class<ForScripts> s_InputClass("Input", [](Builder<ForScripts>& c) {
    c.Property("touches", &Input::Touches);
    c.Property("pointerPosition", &Input::PointerPosition);
    c.Property("acceleration", &Input::Acceleration);
    c.Function("WasPressed", &Input::WasPressed);
    c.Function("WasReleased", &Input::WasReleased);
    c.Function("IsMouseHeld", &Input::IsMouseHeld);
    c.Function("WasKeyPressed", &Keyboard::WasPressed);
    c.Function("IsKeyHeld", &Keyboard::IsHeld);
    c.Function("GetAxis", &Input::Axis);
    c.Function("SetAxis", &Input::SetAxis);
});

}  // namespace
