/*
 * Opens an SDL window with an OpenGL ES 3 context, and turns SDL's events into calls to InputFeed,
 * Screen and App. TakeEvents first brings the input method in line with the text area being
 * edited, then polls the queue until it is empty and hands each event to Platform::Take, which
 * converts positions to Screen's pixels from the bottom left. Text from an input method passes
 * through Composing and Left, so that a text the game took early isn't entered twice. The static
 * methods reach the window through s_Window, which the constructor sets at its end and the
 * destructor clears.
 */
#include "engine/input/GameWindow.h"

#include "engine/device/App.h"
#include "engine/device/Screen.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/math/Math.h"

#include <SDL.h>

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

// Owns the SDL objects. As a finished member of GameWindow, it is destroyed even when the
// constructor throws halfway, so a failed start leaves neither window nor context behind.
struct GameWindow::Platform {
    SDL_Window* Window = nullptr;
    SDL_GLContext Context = nullptr;
    // Whether FollowTextArea has text input switched on, so that it calls SDL only on a change.
    bool TakesText = false;
    // What the input method is still composing; empty without a composition.
    std::string Composing;
    std::string Left;  // composed text that the game has already taken: ignored if the input method still delivers it
    Uint16 Modifiers = KMOD_NONE;  // as of the last key

    // The context goes before the window it was made for. Either can be null if the constructor
    // failed early.
    ~Platform() {
        if (Context)
            SDL_GL_DeleteContext(Context);
        if (Window)
            SDL_DestroyWindow(Window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // The window's own points count from the top left, and may be larger than pixels.
    Vector2 ToScreen(int x, int y) const {
        // 1 keeps the divisions below defined if SDL doesn't fill in the sizes.
        int width = 1, height = 1;
        SDL_GetWindowSize(Window, &width, &height);
        // With a window of 800 by 600 points and a Screen of 1600 by 1200 pixels, the point (100,
        // 599) becomes (200, 0), and (100, 0) becomes (200, 1198).
        return {static_cast<float>(x) * static_cast<float>(Screen::Width()) / static_cast<float>(width),
                static_cast<float>(height - 1 - y) * static_cast<float>(Screen::Height()) / static_cast<float>(height)};
    }
    static Vector2 ToScreen(const SDL_TouchFingerEvent& finger) {  // its position is 0 to 1 from the top left
        // Scaled by the size minus one, so that the far edge still falls on a pixel: at a width of
        // 1600, an x of 1 gives 1599.
        return {finger.x * static_cast<float>(Screen::Width() - 1), (1 - finger.y) * static_cast<float>(Screen::Height() - 1)};
    }

    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_WindowEvent& event);
    void TakeText(const std::string& text);
    void TakeComposition(const std::string& text);
    void EndComposition();
    void FollowTextArea();
};

namespace {

GameWindow* s_Window = nullptr;

// To be called right after the SDL call that failed, as SDL_GetError gives the latest message.
std::runtime_error Failure(const std::string& what) { return std::runtime_error(what + ": " + SDL_GetError()); }

// Without a display, there may still be drivers for windows that nobody sees.
bool ShowsAnything(const std::string& driver) { return driver != "offscreen" && driver != "dummy"; }

// Translates SDL's code for a key, or returns None. Keys that write an ASCII character have that
// character's number in both systems; the others are looked up by range.
KeyCode CodeOf(SDL_Keycode key) {
    struct Row {
        SDL_Keycode First, Last;
        KeyCode Code;
    };
    // Within a row, both systems count in the same order: SDLK_F3 is SDLK_F1 + 2, so it becomes
    // KeyCode::F1 + 2. Keypad 0 needs its own row, because SDL puts it after 9.
    static constexpr Row rows[] = {
        {SDLK_KP_1, SDLK_KP_9, KeyCode::Keypad1},
        {SDLK_KP_0, SDLK_KP_0, KeyCode::Keypad0},
        {SDLK_KP_PERIOD, SDLK_KP_PERIOD, KeyCode::KeypadPeriod},
        {SDLK_KP_DIVIDE, SDLK_KP_PLUS, KeyCode::KeypadDivide},
        {SDLK_KP_ENTER, SDLK_KP_ENTER, KeyCode::KeypadEnter},
        {SDLK_KP_EQUALS, SDLK_KP_EQUALS, KeyCode::KeypadEquals},
        {SDLK_UP, SDLK_UP, KeyCode::Up},
        {SDLK_DOWN, SDLK_DOWN, KeyCode::Down},
        {SDLK_RIGHT, SDLK_RIGHT, KeyCode::Right},
        {SDLK_LEFT, SDLK_LEFT, KeyCode::Left},
        {SDLK_INSERT, SDLK_INSERT, KeyCode::Insert},
        {SDLK_HOME, SDLK_HOME, KeyCode::Home},
        {SDLK_END, SDLK_END, KeyCode::End},
        {SDLK_PAGEUP, SDLK_PAGEUP, KeyCode::PageUp},
        {SDLK_PAGEDOWN, SDLK_PAGEDOWN, KeyCode::PageDown},
        {SDLK_F1, SDLK_F12, KeyCode::F1},
        {SDLK_RSHIFT, SDLK_RSHIFT, KeyCode::RightShift},
        {SDLK_LSHIFT, SDLK_LSHIFT, KeyCode::LeftShift},
        {SDLK_RCTRL, SDLK_RCTRL, KeyCode::RightControl},
        {SDLK_LCTRL, SDLK_LCTRL, KeyCode::LeftControl},
        {SDLK_RALT, SDLK_RALT, KeyCode::RightAlt},
        {SDLK_LALT, SDLK_LALT, KeyCode::LeftAlt},
        {SDLK_RGUI, SDLK_RGUI, KeyCode::RightCommand},
        {SDLK_LGUI, SDLK_LGUI, KeyCode::LeftCommand},
        {SDLK_AC_BACK, SDLK_AC_BACK, KeyCode::Escape}};
    if (key > 0 && key <= 127)
        return static_cast<KeyCode>(key);
    for (const Row& row : rows)
        if (key >= row.First && key <= row.Last)
            return static_cast<KeyCode>(static_cast<int>(row.Code) + (key - row.First));
    return KeyCode::None;
}

// A key without a Latin letter counts by its place: shortcuts are the same on a Greek keyboard.
KeyCode CodeOf(const SDL_Keysym& key) {
    // The layout goes first: on a French keyboard, the key that writes A counts as A, though it
    // lies where others have Q.
    const KeyCode code = CodeOf(key.sym);
    if (code != KeyCode::None || key.scancode < SDL_SCANCODE_A || key.scancode > SDL_SCANCODE_Z)
        return code;
    // Scancodes for A to Z are consecutive: the place of C, two after that of A, gives KeyCode::A
    // + 2.
    return static_cast<KeyCode>(static_cast<int>(KeyCode::A) + (key.scancode - SDL_SCANCODE_A));
}

// SDL numbers the left and right Control, Shift, Alt and GUI keys without a gap, from left Control
// to right GUI.
bool IsModifier(SDL_Keycode key) { return key >= SDLK_LCTRL && key <= SDLK_RGUI; }

// Whether keys write text with these modifiers: not with Control, unless it is a part of AltGr.
bool Writes(Uint16 modifiers) { return (modifiers & KMOD_CTRL) == 0 || (modifiers & (KMOD_RALT | KMOD_MODE)) != 0; }

// Further buttons, such as those for back and forward, give null, and Take ignores them.
std::optional<PointerButton> ButtonOf(Uint8 button) {
    switch (button) {
    case SDL_BUTTON_LEFT: return PointerButton::Left;
    case SDL_BUTTON_RIGHT: return PointerButton::Right;
    case SDL_BUTTON_MIDDLE: return PointerButton::Middle;
    default: return std::nullopt;
    }
}

}  // namespace

GameWindow::GameWindow(const std::string& title) : m_Platform(std::make_unique<Platform>()) {
    // The hints are set before SDL starts, because it installs its handlers for signals at that
    // time.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");       // the program has its own
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");       // else each finger would send mouse events, too
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window to the front counts
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || !ShowsAnything(SDL_GetCurrentVideoDriver()))
        throw std::runtime_error("There is no display. With --headless the game runs without a window.");

    // The attributes have to be set before the window is created: its pixel format is chosen by
    // them, and the context is made for that format.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    int width = Screen::Width(), height = Screen::Height();
    if (SDL_Rect room; SDL_GetDisplayUsableBounds(0, &room) == 0) {
        // One factor for both sides keeps the shape, and the 1 prevents enlarging. A Screen of
        // 1000 by 2000 in a room of 1920 by 1000 gives 0.5, so the window is 500 by 1000.
        const float fit = std::min(
            {1.0f, static_cast<float>(room.w) / static_cast<float>(width), static_cast<float>(room.h) / static_cast<float>(height)});
        width = static_cast<int>(static_cast<float>(width) * fit);
        height = static_cast<int>(static_cast<float>(height) * fit);
    }
    m_Platform->Window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!m_Platform->Window)
        throw Failure("No window can be opened");
    m_Platform->Context = SDL_GL_CreateContext(m_Platform->Window);
    if (!m_Platform->Context)
        throw Failure("There is no OpenGL ES 3 to draw with");
    // With a fixed frame time, frames don't wait for the display's refresh.
    SDL_GL_SetSwapInterval(Clock::FixedFrameTime() > 0 ? 0 : 1);
    // SDL may switch text input on by itself when it starts. TakesText begins as false, and the
    // two have to agree.
    SDL_StopTextInput();
    // Registered last: if the constructor throws, the destructor doesn't run, and both pointers
    // would be left pointing to a window that is gone.
    s_Window = this;
    Rendering::SetWindow(this);
}

GameWindow::~GameWindow() {
    // Both pointers are cleared while m_Platform still exists; its context and window are
    // destroyed after this body.
    Rendering::SetWindow(nullptr);
    s_Window = nullptr;
}

void GameWindow::SetTitle(const std::string& title) {
    if (s_Window)
        SDL_SetWindowTitle(s_Window->m_Platform->Window, title.c_str());
}

void GameWindow::MakeCurrent() { SDL_GL_MakeCurrent(m_Platform->Window, m_Platform->Context); }

int GameWindow::Width() const {
    // Counted in pixels, of which a high-density display has more than the window has points.
    int width = 0;
    SDL_GL_GetDrawableSize(m_Platform->Window, &width, nullptr);
    return width;
}

int GameWindow::Height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(m_Platform->Window, nullptr, &height);
    return height;
}

void GameWindow::Present() { SDL_GL_SwapWindow(m_Platform->Window); }

void GameWindow::TakeEvents() {
    if (!s_Window)
        return;
    Platform& platform = *s_Window->m_Platform;
    // Comes before polling, so that Left is already set when a text that the game has taken
    // arrives among these events.
    platform.FollowTextArea();
    for (SDL_Event event; SDL_PollEvent(&event);)
        platform.Take(event);
}

void GameWindow::Platform::Take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT: App::AskToQuit(); break;
    case SDL_WINDOWEVENT: TakeWindowEvent(event.window); break;

    case SDL_MOUSEMOTION: InputFeed::MouseMove(ToScreen(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (const auto button = ButtonOf(event.button.button)) {
            const Vector2 at = ToScreen(event.button.x, event.button.y);
            event.type == SDL_MOUSEBUTTONDOWN ? InputFeed::MouseDown(*button, at) : InputFeed::MouseUp(*button, at);
        }
        break;
    case SDL_MOUSEWHEEL: InputFeed::MouseWheel({event.wheel.preciseX, event.wheel.preciseY}); break;

    case SDL_FINGERDOWN: InputFeed::FingerDown(event.tfinger.fingerId, ToScreen(event.tfinger)); break;
    case SDL_FINGERMOTION: InputFeed::FingerMove(event.tfinger.fingerId, ToScreen(event.tfinger)); break;
    case SDL_FINGERUP: InputFeed::FingerUp(event.tfinger.fingerId, ToScreen(event.tfinger)); break;

    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        const SDL_Keysym& key = event.key.keysym;
        // Kept for TakeText, because SDL's text events don't say which modifiers are held.
        Modifiers = key.mod;
        // This runs before InputFeed::Key, so the composed text is queued ahead of the key.
        // Modifiers don't end a composition, since they can be part of typing its next character.
        if (event.type == SDL_KEYDOWN && CodeOf(key) != KeyCode::None && !IsModifier(key.sym))
            EndComposition();
        InputFeed::Key(
            {.Kind = event.type == SDL_KEYDOWN ? KeyEvent::What::KeyDown : KeyEvent::What::KeyUp,
             .Key = CodeOf(key),
             .Shift = (key.mod & KMOD_SHIFT) != 0,
             .Control = (key.mod & KMOD_CTRL) != 0,
             .Alt = (key.mod & KMOD_ALT) != 0,
             .Command = (key.mod & KMOD_GUI) != 0},
            event.key.repeat != 0);
        break;
    }
    case SDL_TEXTINPUT: TakeText(event.text.text); break;
    case SDL_TEXTEDITING: TakeComposition(event.edit.text); break;
    case SDL_TEXTEDITING_EXT:
        TakeComposition(event.editExt.text);
        // The receiver of this event owns its text. TakeComposition was given a std::string made
        // from it, so nothing refers to it any more.
        SDL_free(event.editExt.text);
        break;
    default: break;
    }
}

// Delivered text ends the composition. If EndComposition already gave "ka" to the game, the "ka"
// that arrives here is dropped once; as Left is then empty, a second "ka" counts as new. Other
// text is dropped while the modifiers make the key a shortcut.
void GameWindow::Platform::TakeText(const std::string& text) {
    Composing.clear();
    if (text == Left)
        Left.clear();
    else if (Writes(Modifiers))
        InputFeed::Text(text);
}

// An empty text means that the composition is over. Left stays in that case, because the input
// method may still deliver the old text afterwards.
void GameWindow::Platform::TakeComposition(const std::string& text) {
    // If Left stayed, the new composition's result would be dropped whenever it happened to be the
    // same text.
    if (!text.empty())
        Left.clear();  // a new composition has begun
    Composing = text;
    InputFeed::Composition(text);
}

// A key that the input method leaves to the game ends the composition. The composed text belongs before the key, but
// the input method only delivers it afterwards: so the game takes it here.
void GameWindow::Platform::EndComposition() {
    if (Composing.empty())
        return;
    // With Composing empty, the next key doesn't enter the text again.
    Left = std::exchange(Composing, {});
    // This also removes the composition from the game's display, since InputFeed::Text finishes by
    // setting an empty one.
    InputFeed::Text(Left);
}

void GameWindow::Platform::TakeWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
    // Asks for the size in pixels; the event itself carries points.
    case SDL_WINDOWEVENT_RESIZED: Screen::Resize(s_Window->Width(), s_Window->Height()); break;
    case SDL_WINDOWEVENT_LEAVE: InputFeed::MouseLeave(); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: InputFeed::MouseCancel(); break;
    case SDL_WINDOWEVENT_MINIMIZED: App::SetPaused(true); break;
    // A minimised window can come back in either state, so both end the pause.
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: App::SetPaused(false); break;
    default: break;
    }
}

// The input method works only while a text is edited; otherwise it would take the game's keys.
void GameWindow::Platform::FollowTextArea() {
    const std::optional<Rect>& area = Keyboard::TextArea();
    if (area) {
        const float x = static_cast<float>(s_Window->Width()) / static_cast<float>(Screen::Width());
        const float y = static_cast<float>(s_Window->Height()) / static_cast<float>(Screen::Height());
        // SDL wants the top edge, counted from the top: with a Screen 600 high and a Top of 500,
        // that is 100 before scaling.
        const SDL_Rect place{
            Math::TruncateToInt(area->x * x), Math::TruncateToInt((static_cast<float>(Screen::Height()) - area->Top()) * y),
            Math::TruncateToInt(area->width * x), Math::TruncateToInt(area->height * y)};
        SDL_SetTextInputRect(&place);
    }
    // This text goes into Left, so TakeText ignores it if the input method delivers it after all.
    if (const std::string left = Keyboard::TakeLeftComposition(); !left.empty()) {
        Left = left;
        Composing.clear();
        // If there is still an area, the comparison below now finds a difference and starts text
        // input afresh.
        TakesText = false;
        SDL_StopTextInput();  // even if another text is edited next: there, the input method would go on with the old composition
    }
    if (area.has_value() == TakesText)
        return;
    TakesText = area.has_value();
    TakesText ? SDL_StartTextInput() : SDL_StopTextInput();
}
