#pragma once

#include "engine/math/Rect.h"

#include <optional>
#include <string>
#include <string_view>

enum class KeyCode : int {
    None = 0,
    // Keys that print have the code of their character.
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

// One event of the queue. A key that writes something gives two: first the key, then the character without a key. Only
// Return, Enter and Tab bring theirs along. Keys that are held come again and again.
struct KeyEvent {
    enum class What { KeyDown, KeyUp, Command };

    What Kind = What::KeyDown;
    KeyCode Key = KeyCode::None;
    char16_t Character = 0;  // one UTF-16 code unit
    bool Shift = false, Control = false, Alt = false, Command = false;
    std::string CommandName;  // "SelectAll"

    // Whether the key for shortcuts is held: Control, or Command on a Mac.
    bool HasShortcutKey() const;
};

namespace Keyboard {

// For Input and InputFeed only.
void BeginFrame();
void AddEvent(const KeyEvent& event, bool isRepeat = false);
void SetComposition(std::string utf8);

// By its name in KeyCode, the digits as "0" to "9".
std::optional<KeyCode> FindKey(std::string_view name);

// Went down in this frame. Escape is the back key of phones, too.
bool WasPressed(KeyCode key);
bool IsTyped(KeyCode key);  // went down, or repeats while it is held
bool IsHeld(KeyCode key);

// The next event of this frame, oldest first; none when all have been taken. Events that aren't taken are lost with the frame.
std::optional<KeyEvent> TakeEvent();

// While a text is edited: the input method works, and shows its suggestions beside this part of the screen.
void BeginText(const Rect& screenArea);
void EndText();
const std::optional<Rect>& TextArea();  // none while no text is edited
// What the input method has so far, before it becomes text.
const std::string& Composition();
std::string TakeComposition();  // takes it as it is, to make it text; the input method starts again
// For the window: the composition that was taken. The input method may still deliver it, which the window has to
// ignore. Empty when it is asked for once more.
std::string TakeLeftComposition();

}  // namespace Keyboard
