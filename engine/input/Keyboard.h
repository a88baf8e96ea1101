#pragma once

#include "engine/math/Rect.h"

#include <optional>
#include <string>
#include <string_view>

enum class KeyCode : int {
    // Up to Delete, each key has the ASCII code of its character; for letters, the lower-case one.
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,
    Space = 32,
    Digit0 = 48,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    A = 97,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Delete = 127,
    Keypad0 = 256,
    Keypad1,
    Keypad2,
    Keypad3,
    Keypad4,
    Keypad5,
    Keypad6,
    Keypad7,
    Keypad8,
    Keypad9,
    KeypadPeriod = 266,
    KeypadDivide,
    KeypadMultiply,
    KeypadMinus,
    KeypadPlus,
    KeypadEnter = 271,
    KeypadEquals,
    Up = 273,
    Down = 274,
    Right = 275,
    Left = 276,
    Insert = 277,
    Home = 278,
    End = 279,
    PageUp = 280,
    PageDown = 281,
    F1 = 282,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    RightShift = 303,
    LeftShift,
    RightControl,
    LeftControl,
    RightAlt,
    LeftAlt,
    RightCommand,
    LeftCommand,
};

// One event of TakeEvent. A key that writes text causes two of kind KeyDown: the first has the key, the second has the
// character and KeyCode::None. Only for Return, Enter and Tab, one event has both. While a key is held, its events repeat.
struct KeyEvent {
    enum class What { KeyDown, KeyUp, Command };

    What Kind = What::KeyDown;
    KeyCode Key = KeyCode::None;
    char16_t Character = 0;  // one UTF-16 code unit
    bool Shift = false, Control = false, Alt = false, Command = false;
    std::string CommandName;  // for What::Command: "SelectAll"

    // Whether the key for shortcuts is held: Control, or Command on a Mac.
    bool HasShortcutKey() const;
};

namespace Keyboard {

// For Input and InputFeed only.
void BeginFrame();
void AddEvent(const KeyEvent& event, bool isRepeat = false);
void SetComposition(std::string utf8);

// Returns the key with this name, null if there is none. Names are those in KeyCode, except for the digits "0" to "9".
std::optional<KeyCode> FindKey(std::string_view name);

// Went down in this frame. Escape is the back key of phones, too.
bool WasPressed(KeyCode key);
bool IsTyped(KeyCode key);  // went down, or repeats while it is held
bool IsHeld(KeyCode key);

// The next event of this frame, oldest first; none when all have been taken. Events that aren't taken are lost with the frame.
std::optional<KeyEvent> TakeEvent();

// Call these when the player begins and ends editing a text. In between, the input method is on, and shows its suggestions
// beside this part of the screen, given in pixels from the bottom left.
void BeginText(const Rect& screenArea);
void EndText();
const std::optional<Rect>& TextArea();  // none while no text is edited
// The text that the input method is composing, in UTF-8. It isn't part of the edited text yet.
const std::string& Composition();
std::string TakeComposition();  // ends the composition; the caller may insert the returned text
// For GameWindow: returns the composition that TakeComposition has ended, and an empty text after that. The input method
// may still deliver this composition as text, which the window has to ignore.
std::string TakeLeftComposition();

}  // namespace Keyboard
