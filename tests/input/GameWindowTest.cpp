#include "engine/input/GameWindow.h"

#include "engine/base/Files.h"
#include "engine/input/Clipboard.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>
#include <thread>

// Tests a real window on a virtual display. xdotool operates mouse and keys there.

namespace {

// A child process, which is killed with this object, and at the latest when the test program ends.
class Process {
public:
    Process(const std::vector<std::string>& words, const std::string& outputFile) {
        std::vector<const char*> arguments;
        for (const std::string& word : words)
            arguments.push_back(word.c_str());
        arguments.push_back(nullptr);
        m_Id = fork();
        if (m_Id == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            const int output = open(outputFile.c_str(), O_CREAT | O_TRUNC | O_WRONLY, 0600);
            dup2(output, STDOUT_FILENO);
            dup2(output, STDERR_FILENO);
            execvp(arguments[0], const_cast<char**>(arguments.data()));
            _exit(127);
        }
    }
    ~Process() { End(SIGKILL); }

    int End(int signal) {
        int status = -1;
        if (m_Id > 0) {
            kill(m_Id, signal);
            waitpid(m_Id, &status, 0);
        }
        m_Id = 0;
        return status;
    }

private:
    int m_Id = 0;
};

// Waits until the file contains this text, and returns all that it contains. After 30 s, returns what is there.
std::string WaitFor(const std::string& text, const std::string& file) {
    std::string found;
    for (int i = 0; i < 600 && found.find(text) == std::string::npos; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        found = std::filesystem::exists(file) ? Files::ReadText(file) : "";
    }
    return found;
}

// Returns a pixel of the virtual display as 0xRRGGBB. `display` is an XWD file: a header, a table of colours, and the rows of pixels.
std::uint32_t PixelAt(const std::string& display, int x, int y) {
    const std::string bytes = Files::ReadBytes(display);
    const auto number = [&bytes](std::size_t index) {
        std::uint32_t value;
        std::memcpy(&value, bytes.data() + index * 4, 4);
        return __builtin_bswap32(value);
    };
    const std::size_t start = number(0) + number(19) * 12, row = number(12);
    std::uint32_t pixel;
    std::memcpy(&pixel, bytes.data() + start + y * row + x * 4, 4);
    return pixel & 0xffffff;
}

// Gives each test a folder and a virtual display.
class GameWindowTest : public testing::Test {
protected:
    GameWindowTest() {
        EXPECT_TRUE(mkdtemp(m_Folder.data()));
        // Xvfb takes the first free display number, and writes an error for each one that is taken.
        const std::string command = "exec Xvfb -displayfd 1 -screen 0 1600x900x24 -nolisten tcp -fbdir " + m_Folder + " 2> /dev/null";
        m_Display = std::make_unique<Process>(std::vector<std::string>{"sh", "-c", command}, m_Folder + "/display");
        const std::string number = WaitFor("\n", m_Folder + "/display");
        EXPECT_THAT(number, testing::MatchesRegex("[0-9]+\n")) << "Xvfb doesn't start";
        setenv("DISPLAY", (":" + number.substr(0, number.find('\n'))).c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
    }
    ~GameWindowTest() override {
        m_Display.reset();
        Files::DeleteFolder(m_Folder);
    }

    // Runs a command of xdotool in the game's window.
    static bool Act(const std::string& what, const std::string& title = "Omni") {
        return std::system(("xdotool search --sync --name '^" + title + "$' " + what + " > /dev/null 2>&1").c_str()) == 0;
    }
    std::uint32_t PixelAt(int x, int y) const { return ::PixelAt(m_Folder + "/Xvfb_screen0", x, y); }

private:
    std::string m_Folder = "/tmp/omni-window-XXXXXX";
    std::unique_ptr<Process> m_Display;
};

}  // namespace

TEST_F(GameWindowTest, ShowsTheGameAndTakesMouseAndKeys) {
    InstalledGame installed;
    installed.Serve();
    const std::string script = installed.Content() + "/own.lua", log = installed.Content() + "/log";
    Files::Write(script, R"(
        local width
        UpdateBeat:Add(function()
            local eye = Camera.Main
            eye.CullingMask, eye.Background = 0, Color(0.2, 0.4, 0.6)
            if width ~= eye.PixelWidth then
                width = eye.PixelWidth
                print("size", width, eye.PixelHeight)
            end
            if Input.WasPressed() then
                print("pressed", tostring(Input.PointerPosition))
                LoginManager.Instance:CloseLogin()  -- the login screen covers everything
            end
            if Keyboard.WasPressed(KeyCode.Escape) then print("back") end
        end))");
    Process game(
        {BuildFolder + "/omni", "--content", installed.Content(), "--data", installed.Content() + "/data", "--script", script}, log);
    ASSERT_THAT(WaitFor("size", log), testing::HasSubstr("size\t1334\t750"));
    WaitFor("mIsNeedPrivacy", log);
    ASSERT_TRUE(Act("mousemove --window %1 100 749 click 1", "Little Meadow"));
    EXPECT_THAT(WaitFor("pressed", log), testing::HasSubstr("pressed\t(100.0, 0.0)"));
    for (int i = 0; i < 100 && PixelAt(800, 450) != 0x336699u; ++i)  // until the picture has come
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_EQ(PixelAt(800, 450), 0x336699u);
    ASSERT_TRUE(Act("key Escape", "Little Meadow"));
    EXPECT_THAT(WaitFor("back", log), testing::HasSubstr("back"));
    ASSERT_TRUE(Act("windowsize %1 640 360", "Little Meadow"));
    EXPECT_THAT(WaitFor("size\t640", log), testing::HasSubstr("size\t640\t360"));
    EXPECT_EQ(game.End(SIGTERM), 0);
}

TEST_F(GameWindowTest, KeysWriteOnlyWhileTextIsEdited) {
    GameWindow window("Omni");
    std::vector<KeyEvent> shortcuts;
    const auto typed = [&](const std::string& keys = "a") {
        EXPECT_TRUE(Act("windowfocus --sync %1 key " + keys + " key Escape"));
        std::u16string text;
        for (bool isOver = false; !isOver; std::this_thread::sleep_for(std::chrono::milliseconds(5))) {
            GameWindow::TakeEvents();
            Input::BeginFrame();
            while (const auto event = Keyboard::TakeEvent()) {
                isOver = isOver || (event->Key == KeyCode::Escape && event->Kind == KeyEvent::What::KeyUp);
                if (event->Control && event->Kind == KeyEvent::What::KeyDown && event->Key <= KeyCode::Z)
                    shortcuts.push_back(*event);
                if (event->Character)
                    text += event->Character;
            }
        }
        return text;
    };
    EXPECT_EQ(typed(), u"");
    Keyboard::BeginText({10, 10, 3e38f, 20});  // a script may give a field any size
    GameWindow::TakeEvents();
    EXPECT_EQ(typed(), u"a");
    // Keycode 38 is the A key, here with a Russian layout, alone and with Control.
    ASSERT_EQ(std::system("setxkbmap ru"), 0);
    EXPECT_EQ(typed("38"), u"ф");
    EXPECT_EQ(typed("ctrl+38"), u"");
    ASSERT_EQ(shortcuts.size(), 1u);
    EXPECT_EQ(shortcuts[0].Key, KeyCode::A);
    ASSERT_EQ(std::system("setxkbmap us"), 0);
    Keyboard::EndText();
    GameWindow::TakeEvents();
    EXPECT_EQ(typed(), u"");

    Clipboard::SetText("grün");
    EXPECT_EQ(Clipboard::Text(), "grün");
}

// When the player leaves a text field, the field takes what the input method was composing. The input method then sends the same text,
// too, at once or when it is used again: that mustn't be written twice. It also sends a finished syllable only after the key that has
// ended the syllable, though the key's character belongs behind the syllable.
TEST_F(GameWindowTest, WhatAnInputMethodHadComesOnceAndWhereItBelongs) {
    GameWindow window("Omni");
    const auto push = [](Uint32 type, const char* text) {
        SDL_Event event{.type = type};
        SDL_strlcpy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
    };
    const auto pushKey = [](SDL_Keycode key) {
        SDL_Event event{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = key}}};
        SDL_PushEvent(&event);
    };
    const auto take = [&](Uint32 type, const char* text) {
        push(type, text);
        GameWindow::TakeEvents();
        Input::BeginFrame();
        std::u16string typed;
        while (const auto key = Keyboard::TakeEvent())
            if (key->Character)
                typed += key->Character;
        return typed;
    };
    const auto leave = [&](const char* composition) {
        Keyboard::BeginText({10, 10, 100, 20});
        take(SDL_TEXTEDITING, composition);
        EXPECT_EQ(Keyboard::Composition(), composition);
        Keyboard::EndText();
        Keyboard::BeginText({10, 40, 100, 20});
        take(SDL_TEXTEDITING, "");
    };
    leave("지");
    EXPECT_EQ(take(SDL_TEXTINPUT, "지"), u"");
    EXPECT_EQ(take(SDL_TEXTINPUT, "지"), u"지") << "another one";
    leave("지");
    take(SDL_TEXTEDITING, "지");
    EXPECT_EQ(take(SDL_TEXTINPUT, "지"), u"지") << "written again";
    leave("ji");
    EXPECT_EQ(take(SDL_TEXTINPUT, "a"), u"a") << "what it had was thrown away";

    push(SDL_TEXTEDITING, "녀");
    pushKey(SDLK_LSHIFT);
    push(SDL_TEXTEDITING, "녕");
    pushKey(SDLK_SPACE);
    push(SDL_TEXTINPUT, " ");
    push(SDL_TEXTEDITING, "");
    push(SDL_TEXTINPUT, "녕");
    push(SDL_TEXTEDITING, "지");
    pushKey(SDLK_RETURN);
    push(SDL_TEXTEDITING, "");
    EXPECT_EQ(take(SDL_TEXTINPUT, "지"), u"녕 지\n");
}

TEST_F(GameWindowTest, AnotherWindowEndsADragWithoutMeaning) {
    GameWindow window("Omni");
    const auto waitFor = [](TouchPhase phase) {
        for (int i = 0; i < 200; ++i) {
            GameWindow::TakeEvents();
            Input::BeginFrame();
            if (!Input::Touches().empty() && Input::Touches()[0].Phase == phase)
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return false;
    };
    ASSERT_TRUE(Act("windowfocus --sync %1 mousemove --window %1 100 100 mousedown 1"));
    EXPECT_TRUE(waitFor(TouchPhase::Stationary));
    ASSERT_EQ(std::system("xdotool windowfocus $(xdotool search --maxdepth 0 '.*' 2> /dev/null)"), 0);  // the root window
    EXPECT_TRUE(waitFor(TouchPhase::Canceled));
}
