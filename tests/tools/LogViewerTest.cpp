/*
 * Taps on the screen of a running game and looks for the viewer's "Close" among the texts of
 * ImmediateGui. Each case loads its switches from a file before it taps. The one case that opens
 * the viewer is the last: nothing here closes it, and it would spoil the cases after it.
 */
#include "client/config/DebugConfig.h"
#include "engine/base/Files.h"
#include "engine/controls/ImmediateGui.h"
#include "engine/device/Folders.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "tests/scripting/GameWithScripts.h"

#include <algorithm>

class LogViewerTest : public GameWithScripts {
protected:
    LogViewerTest() : GameWithScripts({}) {
        Begin();
        // With frames of 0.1 seconds, two frames between taps are 0.2 seconds, and five are half a
        // second, which is too slow.
        Clock::SetFixedFrameTime(0.1);
    }
};

TEST_F(LogViewerTest, OpensOnFiveQuickTapsInTheCornerWhereTheServerAllowsThem) {
    const std::string switches = Folders::Persistent() + "/debug.json";
    // Each case that must not open the viewer differs from the last case in one thing: the switch,
    // the number of taps, their pace or their place.
    const struct {
        const char* Switches;
        Vector2 Place;
        int Taps, FramesBetween;
        bool Opens;
    } cases[] = {
        {"{}", {50, 50}, 5, 2, false},
        {R"({"log_view_flag": 0})", {50, 50}, 5, 2, false},
        {R"({"log_view_flag": 1})", {50, 50}, 4, 2, false},
        {R"({"log_view_flag": 1})", {50, 50}, 5, 5, false},
        {R"({"log_view_flag": 1})", {50, 400}, 5, 2, false},
        {R"({"log_view_flag": 1})", {400, 50}, 5, 2, false},
        {R"({"log_view_flag": 1})", {50, 50}, 5, 2, true},
    };
    for (const auto& one : cases) {
        Files::Write(switches, one.Switches);
        ASSERT_TRUE(DebugConfig::Instance().Load(switches));
        for (int tap = 0; tap < one.Taps; ++tap) {
            InputFeed::MouseDown(PointerButton::Left, one.Place);
            InputFeed::MouseUp(PointerButton::Left);
            Loop.Run(one.FramesBetween);
        }
        EXPECT_EQ(std::ranges::count(ImmediateGui::Texts(), "Close"), one.Opens) << one.Switches << one.Place.x << " " << one.Place.y;
        Loop.Run(5);  // so that the next tap is a first one again
    }
}
