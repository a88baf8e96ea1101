#pragma once

#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"
#include "tests/ui/Screen.h"

#include <functional>
#include <string>
#include <vector>

// A panel on the screen with its scripts, as the game has them, and fingers that touch it. Frames last 0.05 s.
class ScriptPanel : public UiTest {
protected:
    ScriptPanel();

    // What a chunk returns, as text. Scripts have `panel`, which is bound, all controls by name, and hear(...), which notes
    // its arguments. For random work, storm(deed) gives a listener that does the deed, also in the middle of itself. Errors in it
    // are swallowed; it fails when the deed returns true.
    std::string Run(const std::string& chunk) { return m_Scripts.Run(chunk); }
    // What was noted since the last call.
    std::string Heard() { return Run("local heard = table.concat(Heard, ', ') Heard = {} return heard"); }
    void Set(std::string_view global, const auto& value) { m_Scripts.State->Globals().Set(global, value); }
    const std::vector<Log::Entry>& Logged() const { return m_Scripts.Logged; }

    // Each 100 units wide, side by side.
    SceneObject* AddControl(const std::string& name, const ClassInfo* type = nullptr);
    template <class T> T* AddControl(const std::string& name) { return AddControl(name, &Class<T>::Info())->template GetComponent<T>(); }

    void Press(const std::string& control);
    void Release();
    void Tap(const std::string& control);
    // A finger that goes this way in so many frames, and lifts. In one, everything happens in the frame in which it lifts.
    void Drag(Vector2 from, Vector2 way, int frames = 4);
    // Two fingers drag what has this place, and rest. It has to stay with them, also when the first one lifts before the other.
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
