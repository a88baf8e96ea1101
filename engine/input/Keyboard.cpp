/*
 * Gathers keyboard input in file-wide state, which callers read either as a queue of events or by
 * asking about single keys. BeginFrame empties what belongs to one frame, so it has to run before
 * AddEvent adds the new frame's events; held keys outlast it. Text that is still being composed
 * takes its own way, from SetComposition through TakeComposition to TakeLeftComposition. One table
 * of names serves both FindKey and the scripts' KeyCode class.
 */
#include "engine/input/Keyboard.h"

#include "engine/device/Device.h"
#include "engine/object/Class.h"

#include <deque>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace {

std::deque<KeyEvent> s_Events;
std::set<KeyCode> s_Held, s_Pressed, s_Typed;
std::string s_Composition, s_LeftComposition;
std::optional<Rect> s_TextArea;

struct KeyName {
    std::string Name;
    KeyCode Key;
};

// Built at the first call, so the table is ready even for callers that run while statics are still
// being initialized.
const std::vector<KeyName>& KeyNames() {
    static const std::vector<KeyName> names = [] {
        std::vector<KeyName> names = {
            {"Backspace", KeyCode::Backspace},
            {"Tab", KeyCode::Tab},
            {"Return", KeyCode::Return},
            {"Escape", KeyCode::Escape},
            {"Space", KeyCode::Space},
            {"Delete", KeyCode::Delete},
            {"KeypadPeriod", KeyCode::KeypadPeriod},
            {"KeypadDivide", KeyCode::KeypadDivide},
            {"KeypadMultiply", KeyCode::KeypadMultiply},
            {"KeypadMinus", KeyCode::KeypadMinus},
            {"KeypadPlus", KeyCode::KeypadPlus},
            {"KeypadEnter", KeyCode::KeypadEnter},
            {"KeypadEquals", KeyCode::KeypadEquals},
            {"Up", KeyCode::Up},
            {"Down", KeyCode::Down},
            {"Right", KeyCode::Right},
            {"Left", KeyCode::Left},
            {"Insert", KeyCode::Insert},
            {"Home", KeyCode::Home},
            {"End", KeyCode::End},
            {"PageUp", KeyCode::PageUp},
            {"PageDown", KeyCode::PageDown},
            {"RightShift", KeyCode::RightShift},
            {"LeftShift", KeyCode::LeftShift},
            {"RightControl", KeyCode::RightControl},
            {"LeftControl", KeyCode::LeftControl},
            {"RightAlt", KeyCode::RightAlt},
            {"LeftAlt", KeyCode::LeftAlt},
            {"RightCommand", KeyCode::RightCommand},
            {"LeftCommand", KeyCode::LeftCommand}};
        // Relies on consecutive codes in KeyCode: "F" with first 1, count 12 and start 282 ends
        // with "F12" as 293. A gap in the enum would give wrong keys.
        const auto addRow = [&names](const std::string& prefix, int first, int count, KeyCode start) {
            for (int i = 0; i < count; ++i)
                names.push_back({prefix + std::to_string(first + i), static_cast<KeyCode>(static_cast<int>(start) + i)});
        };
        addRow("", 0, 10, KeyCode::Digit0);
        addRow("Keypad", 0, 10, KeyCode::Keypad0);
        addRow("F", 1, 12, KeyCode::F1);
        // The name is upper-case but the code lower-case: "C" gets 'C' - 'A' + 'a' = 99, which is
        // KeyCode::C.
        for (char letter = 'A'; letter <= 'Z'; ++letter)
            names.push_back({std::string(1, letter), static_cast<KeyCode>(letter - 'A' + 'a')});
        return names;
    }();
    return names;
}

}  // namespace

std::optional<KeyCode> Keyboard::FindKey(std::string_view name) {
    for (const KeyName& key : KeyNames())
        if (key.Name == name)
            return key.Key;
    return std::nullopt;
}

bool KeyEvent::HasShortcutKey() const { return Device::Profile().Kind == Platform::MacOs ? Command : Control; }

void Keyboard::BeginFrame() {
    s_Events.clear();
    s_Pressed.clear();
    s_Typed.clear();
}

bool Keyboard::WasPressed(KeyCode key) { return s_Pressed.contains(key); }
bool Keyboard::IsTyped(KeyCode key) { return s_Typed.contains(key); }
bool Keyboard::IsHeld(KeyCode key) { return s_Held.contains(key); }

// Queues the event in any case, but one without a key, such as a typed character, leaves the sets
// alone.
void Keyboard::AddEvent(const KeyEvent& event, bool isRepeat) {
    s_Events.push_back(event);
    if (event.Key == KeyCode::None)
        return;
    // s_Pressed keeps the key, so a key that goes down and up within one frame still counts as
    // pressed, though no longer as held.
    if (event.Kind == KeyEvent::What::KeyUp)
        s_Held.erase(event.Key);
    if (event.Kind == KeyEvent::What::KeyDown) {
        s_Typed.insert(event.Key);
        // The insertion fails for a key that is already held, so a second KeyDown without a KeyUp
        // between them is typed, but not pressed again. A repeat alone doesn't make a key held.
        if (!isRepeat && s_Held.insert(event.Key).second)
            s_Pressed.insert(event.Key);
    }
}

std::optional<KeyEvent> Keyboard::TakeEvent() {
    if (s_Events.empty())
        return std::nullopt;
    KeyEvent event = std::move(s_Events.front());
    s_Events.pop_front();
    return event;
}

void Keyboard::BeginText(const Rect& screenArea) { s_TextArea = screenArea; }

// The returned composition is dropped here, so it isn't inserted into the text, but
// TakeLeftComposition can still fetch it.
void Keyboard::EndText() {
    s_TextArea.reset();
    TakeComposition();
}

std::string Keyboard::TakeComposition() {
    // With nothing composed, the earlier s_LeftComposition stays. Otherwise EndText, called after
    // TakeComposition, would erase it before it was fetched.
    if (!s_Composition.empty())
        s_LeftComposition = s_Composition;
    return std::exchange(s_Composition, {});
}

const std::optional<Rect>& Keyboard::TextArea() { return s_TextArea; }
const std::string& Keyboard::Composition() { return s_Composition; }
std::string Keyboard::TakeLeftComposition() { return std::exchange(s_LeftComposition, {}); }
void Keyboard::SetComposition(std::string utf8) { s_Composition = std::move(utf8); }

namespace {

const Class<KeyCode> s_KeyClass("KeyCode", [](Builder<KeyCode>& c) {
    for (const KeyName& key : KeyNames())
        c.Value(key.Name, key.Key);
});

// Keyboard is a namespace, so this empty type stands in as the argument that Class needs.
struct ForScripts {};

const Class<ForScripts> s_Class("Keyboard", [](Builder<ForScripts>& c) {
    c.Function("WasPressed", &Keyboard::WasPressed);  // went down in this frame; Escape is the back key of phones, too
    c.Function("IsHeld", &Keyboard::IsHeld);
});

}  // namespace
