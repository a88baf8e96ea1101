#pragma once

#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"
#include "tests/ui/Screen.h"

#include <functional>
#include <string>
#include <vector>

// Base of tests that use controls as the game's scripts do: a panel on the screen with a LuaBehaviour, a Lua state for the test's own
// scripts, and fingers that touch the panel. Frames last 0.05 s.
class ScriptPanel : public UiTest {
protected:
    ScriptPanel();

    // Runs a chunk, and returns its result or its error as text. Scripts know the panel's LuaBehaviour as `panel`, and each control
    // by its name. hear(...) notes its arguments. For random tests, storm(deed) returns a callback that calls the deed,
    // also re-entrantly. It swallows the deed's errors, but throws if the deed returns true.
    std::string Run(const std::string& chunk) { return m_Scripts.Run(chunk); }
    // Returns what was noted since the last call.
    std::string Heard() { return Run("local heard = table.concat(Heard, ', ') Heard = {} return heard"); }
    void Set(std::string_view global, const auto& value) { m_Scripts.State->Globals().Set(global, value); }
    const std::vector<Log::Entry>& Logged() const { return m_Scripts.Logged; }

    // Adds an element 100 units wide to the right of the last one, with an image and, if a type is given, that component.
    SceneObject* AddControl(const std::string& name, const ClassInfo* type = nullptr);
    template <class T> T* AddControl(const std::string& name) { return AddControl(name, &Class<T>::Info())->template GetComponent<T>(); }

    void Press(const std::string& control);
    void Release();
    void Tap(const std::string& control);
    // Presses a finger at `from`, in pixels from the bottom left of the screen, moves it by `way` in so many frames, and
    // lifts it. With one frame, it moves and lifts in the same one.
    void Drag(Vector2 from, Vector2 way, int frames = 4);
    // Drags something with two fingers, which then rest. Expects that its `place` doesn't change until both have lifted.
    void HoldWithTwo(Vector2 from, Vector2 way, const std::function<float()>& place);
    void Wait(double seconds) { Loop.Run(static_cast<int>(seconds / 0.05 + 0.5)); }

    FrameLoop Loop{0.05};
    SceneObject* Panel = nullptr;

private:
    struct Scripts final : ScriptFixture {
        using ScriptFixture::Logged;
        using ScriptFixture::Run;
        using ScriptFixture::State;
        void TestBody() override {}
    };
    Scripts m_Scripts;
    int m_Controls = 0;
};
