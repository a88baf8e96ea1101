/*
 * Queues input as functions, and runs them in order when Input::BeginFrame calls Apply. Until
 * then, PointerState, Keyboard and Input keep their state, so input can come in at any point
 * between. A change by a finger or the mouse may have to wait for the next frame; Apply then holds
 * back that pointer's later changes, which keeps their order.
 */
#include "engine/input/InputFeed.h"

#include "engine/base/Utf16.h"
#include "engine/input/Input.h"
#include "engine/input/PointerState.h"

#include <algorithm>
#include <deque>
#include <utility>
#include <vector>

namespace {

constexpr std::int64_t MouseSource = PointerState::MouseSource;

struct Change {
    // Null for keys, text and other changes that never wait.
    std::optional<std::int64_t> Pointer;
    std::function<bool()> Happen;
};
std::deque<Change> s_Changes;

}  // namespace

void InputFeed::FingerDown(std::int64_t finger, Vector2 position) {
    // The result of Press is passed on, so a landing can be put off. Moves and releases return
    // true after the comma, and so are done at the first try.
    Add(finger, [=] { return PointerState::Press(finger, PointerButton::Left, position); });
}

void InputFeed::FingerMove(std::int64_t finger, Vector2 position) {
    Add(finger, [=] { return PointerState::Move(finger, position), true; });
}

void InputFeed::FingerUp(std::int64_t finger, std::optional<Vector2> position) {
    Add(finger, [=] { return PointerState::Release(finger, PointerButton::Left, position), true; });
}

void InputFeed::FingerCancel(std::int64_t finger) {
    Add(finger, [=] { return PointerState::Release(finger, PointerButton::Left, std::nullopt, true), true; });
}

void InputFeed::MouseMove(Vector2 position) {
    Add(MouseSource, [=] {
        PointerState::Mouse = position;
        PointerState::Move(MouseSource, position);
        return true;
    });
}

void InputFeed::MouseLeave() {
    Add(MouseSource, [] { return PointerState::Mouse.reset(), true; });
}

void InputFeed::MouseDown(PointerButton button, Vector2 position) {
    Add(MouseSource, [=] {
        // If Press has to wait, the whole function runs again in the next frame and sets the same
        // position.
        PointerState::Mouse = position;
        return PointerState::Press(MouseSource, button, position);
    });
}

void InputFeed::MouseUp(PointerButton button, std::optional<Vector2> position) {
    Add(MouseSource, [=] { return PointerState::Release(MouseSource, button, position), true; });
}

void InputFeed::MouseCancel() {
    Add(MouseSource, [] {
        // Which buttons will be held when this happens isn't known, so all three are released.
        for (const PointerButton button : {PointerButton::Left, PointerButton::Right, PointerButton::Middle})
            PointerState::Release(MouseSource, button, std::nullopt, true);
        return true;
    });
}

void InputFeed::MouseWheel(Vector2 steps) {
    // Added up, so that several events in one frame count together.
    Add(MouseSource, [=] { return PointerState::Scroll += steps, true; });
}

void InputFeed::Key(const KeyEvent& given, bool isRepeat) {
    KeyEvent event = given;
    // Text input doesn't deliver line breaks and tabs, so their characters are attached to the
    // key. Releasing a key writes nothing.
    if (event.Kind == KeyEvent::What::KeyDown) {
        if (event.Key == KeyCode::Return || event.Key == KeyCode::KeypadEnter)
            event.Character = u'\n';
        if (event.Key == KeyCode::Tab)
            event.Character = u'\t';
    }
    Add([=] { Keyboard::AddEvent(event, isRepeat); });
}

void InputFeed::Text(std::string_view utf8) {
    // Converted at once, since the caller's text may be gone when the function runs. A character
    // beyond U+FFFF arrives as two events, one for each half of its surrogate pair.
    Add([units = Utf16::FromUtf8(utf8)] {
        for (const char16_t unit : units)
            Keyboard::AddEvent({.Character = unit});
        Keyboard::SetComposition({});
    });
}

void InputFeed::Composition(std::string utf8) {
    Add([utf8 = std::move(utf8)] { Keyboard::SetComposition(utf8); });
}

void InputFeed::Axis(std::string name, float value) {
    Add([name = std::move(name), value] { Input::SetAxis(name, value); });
}

void InputFeed::Acceleration(const Vector3& g) {
    Add([g] { Input::SetAcceleration(g); });
}

void InputFeed::Add(std::function<void()> change) {
    s_Changes.push_back({std::nullopt, [change = std::move(change)] { return change(), true; }});
}

void InputFeed::Add(std::int64_t pointer, std::function<bool()> change) { s_Changes.push_back({pointer, std::move(change)}); }

void InputFeed::Apply() {
    // The pointers that have to wait for the next frame.
    std::vector<std::int64_t> waiting;
    std::deque<Change> left;
    for (Change& change : std::exchange(s_Changes, {})) {
        // If finger 1's press has to wait, its release isn't even tried, while finger 2's press
        // goes ahead. Both changes of finger 1 stay queued in order.
        const bool mayHappen = !change.Pointer || !std::ranges::count(waiting, *change.Pointer);
        if (mayHappen && change.Happen())
            continue;
        // Pointer can't be null here: a change without one may always happen, and Add made it
        // return true.
        if (mayHappen)
            waiting.push_back(*change.Pointer);
        left.push_back(std::move(change));
    }
    s_Changes = std::move(left);
}
