#include "engine/input/Keyboard.h"

#include "engine/base/Utf16.h"
#include "engine/device/Device.h"
#include "engine/input/InputFeed.h"

#include <deque>
#include <set>
#include <utility>

namespace {

std::deque<KeyEvent> s_Events;
std::set<KeyCode> s_Held, s_Pressed, s_Typed;
std::string s_Composition;
std::optional<Rect> s_TextArea;

}  // namespace

bool KeyEvent::HasShortcutKey() const { return Device::Profile().Kind == Platform::MacOs ? Command : Control; }

void Keyboard::BeginFrame() {
    s_Events.clear();
    s_Pressed.clear();
    s_Typed.clear();
}

bool Keyboard::WasPressed(KeyCode key) { return s_Pressed.contains(key); }
bool Keyboard::IsTyped(KeyCode key) { return s_Typed.contains(key); }
bool Keyboard::IsHeld(KeyCode key) { return s_Held.contains(key); }

std::optional<KeyEvent> Keyboard::TakeEvent() {
    if (s_Events.empty())
        return std::nullopt;
    KeyEvent event = std::move(s_Events.front());
    s_Events.pop_front();
    return event;
}

void Keyboard::BeginText(const Rect& screenArea) { s_TextArea = screenArea; }

void Keyboard::EndText() {
    s_TextArea.reset();
    s_Composition.clear();
}

const std::optional<Rect>& Keyboard::TextArea() { return s_TextArea; }
const std::string& Keyboard::Composition() { return s_Composition; }

void InputFeed::Key(const KeyEvent& event, bool isRepeat) {
    Add([=] {
        s_Events.push_back(event);
        if (event.Kind == KeyEvent::What::KeyUp)
            s_Held.erase(event.Key);
        if (event.Kind == KeyEvent::What::KeyDown) {
            s_Typed.insert(event.Key);
            if (!isRepeat && s_Held.insert(event.Key).second)
                s_Pressed.insert(event.Key);
        }
        return true;
    });
}

void InputFeed::Text(std::string_view utf8) {
    Add([units = Utf16::FromUtf8(utf8)] {
        for (const char16_t unit : units)
            s_Events.push_back({.Character = unit});
        s_Composition.clear();
        return true;
    });
}

void InputFeed::Composition(std::string utf8) {
    Add([utf8 = std::move(utf8)] { return s_Composition = utf8, true; });
}
