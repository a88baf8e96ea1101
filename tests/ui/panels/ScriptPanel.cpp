/*
 * Sets up a running client with one panel for tests of scripts and turns names of controls into
 * touches on the screen. The constructor defines the Lua helpers and the globals `panel` and
 * `Audio`; AddControl then makes each control a global of its name. Touches are fed in before a
 * frame is run, since the frame handles them.
 */
#include "tests/ui/panels/ScriptPanel.h"

#include "client/framework/AppFacade.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "engine/input/InputFeed.h"

ScriptPanel::ScriptPanel() {
    AddEvents();
    SceneObject::Create("GameManager");
    AppFacade::Instance().StartUp();
    // `hear` goes by select('#'), so nil arguments are noted too. `storm` wraps a deed that may
    // trigger itself: it nests at most 4 deep, swallows the deed's own errors and raises `torn` if
    // the deed returns true.
    Run(R"(
        Heard = {}
        local function name(value)
            if type(value) == 'table' then return value.name end
            return type(value) == 'userdata' and value.Name or tostring(value)
        end
        function hear(...)
            local words = {...}
            for i = 1, select('#', ...) do words[i] = name(words[i]) end
            Heard[#Heard + 1] = table.concat(words, ' ')
        end
        Audio = {PressButtonSound = function() hear('sound') end}
        function storm(deed)
            local depth = 0
            return function()
                if depth > 3 then return end
                depth = depth + 1
                local _, fails = pcall(deed)
                depth = depth - 1
                if fails == true then error('torn') end
            end
        end
    )");
    Panel = &AddRect("Panel").GetSceneObject();
    Set("panel", Panel->AddComponent<LuaBehaviour>());
    Wait(0.5);  // clicks in the first 0.2 s don't reach scripts
}

SceneObject* ScriptPanel::AddControl(const std::string& name, const ClassInfo* type) {
    // Places controls 100 units apart, at -600, -500 and so on, so that a tap meets just one.
    SceneObject& control = Add<Image>(name, {-600.0f + 100 * m_Controls++, 0})->GetSceneObject();
    if (type)
        control.AddComponent(*type);
    Set(name, &control);
    return &control;
}

void ScriptPanel::Press(const std::string& control) {
    const Vector3 place = SceneObject::Find(control)->GetTransform().Position();
    const Vector3 pixel = Eye->WorldToScreenPoint(place);
    InputFeed::FingerDown(1, {pixel.x, pixel.y});
    Loop.Run();
}

void ScriptPanel::Release() {
    InputFeed::FingerUp(1);
    Loop.Run();
}

void ScriptPanel::Tap(const std::string& control) {
    Press(control);
    Release();
}

void ScriptPanel::HoldWithTwo(Vector2 from, Vector2 way, const std::function<float()>& place) {
    for (const float part : {0.0f, 0.5f, 1.0f}) {
        for (const int finger : {1, 2})
            part == 0 ? InputFeed::FingerDown(finger, from) : InputFeed::FingerMove(finger, from + way * part);
        // Both fingers go through the start, the middle and the end, one frame each.
        Loop.Run();
    }
    const float held = place();
    Loop.Run(20);
    // Nothing may drift while both fingers rest, nor when the first is lifted.
    EXPECT_NEAR(place(), held, 0.001);
    InputFeed::FingerUp(1);
    Loop.Run(20);
    EXPECT_NEAR(place(), held, 0.001);
    InputFeed::FingerUp(2);
    Loop.Run(40);
}

void ScriptPanel::Drag(Vector2 from, Vector2 way, int frames) {
    InputFeed::FingerDown(1, from);
    Loop.Run();
    for (int i = 1; i <= frames; ++i) {
        InputFeed::FingerMove(1, from + way * (static_cast<float>(i) / static_cast<float>(frames)));
        // Runs one frame per step, or none if there is a single step: the move and the release
        // then fall into the same frame.
        Loop.Run(frames > 1);
    }
    InputFeed::FingerUp(1);
    Loop.Run();
}
