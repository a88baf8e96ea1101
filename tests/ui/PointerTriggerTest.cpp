/*
 * Plays touches frame by frame on an element with a LongPressEventTrigger and compares the events
 * that Lua listeners report. The constructor adds the control and then runs a script that keeps
 * the trigger in a global, which later scripts change. Heard starts afresh after each call, so an
 * expectation covers only what came since the last one.
 */
#include "client/ui/LongPressEventTrigger.h"
#include "client/ui/PointerTrigger.h"
#include "engine/input/InputFeed.h"
#include "tests/ui/panels/ScriptPanel.h"

namespace {

// Frames of 0.05 s.
class PointerTriggerTest : public ScriptPanel {
protected:
    PointerTriggerTest() {
        Trigger = AddControl<LongPressEventTrigger>("element");
        Run(R"(
            trigger = element:GetComponent(LongPressEventTrigger)
            trigger.TimeDelay = 0.22
            trigger.TimeInterval = 0.12
            for _, name in ipairs{'OnDown', 'OnPress', 'OnLongPress', 'OnUp'} do
                trigger[name]:Add(function() hear(name) end)
            end
        )");
    }

    LongPressEventTrigger* Trigger;
};

TEST_F(PointerTriggerTest, TellsTapsFromLongPresses) {
    Tap("element");
    EXPECT_EQ(Heard(), "OnDown, OnPress, OnUp");
    InputFeed::FingerDown(1, {67, 375});
    InputFeed::FingerUp(1);
    Loop.Run();  // all in one frame
    EXPECT_EQ(Heard(), "OnDown, OnPress, OnUp");
    Loop.Run();

    Press("element");
    // With the frame of Press this makes 0.2 s, short of the delay of 0.22. The next frame, at
    // 0.25, is the first past it.
    Wait(0.15);
    EXPECT_EQ(Heard(), "OnDown");
    Wait(0.05);
    EXPECT_EQ(Heard(), "OnLongPress");
    Wait(1);
    Release();
    // After a long press the release brings no OnPress, and without IsRepeat the further second
    // brings no second long press.
    EXPECT_EQ(Heard(), "OnUp");

    Run("trigger.IsRepeat = true");
    Press("element");
    // After 0.25 the next is due at 0.37 and comes with the frame at 0.4, then at 0.52 with that
    // at 0.55.
    Wait(0.5);  // 0.55 s with Press: long presses after 0.25, 0.4 and 0.55 s
    Release();
    EXPECT_EQ(Heard(), "OnDown, OnLongPress, OnLongPress, OnLongPress, OnUp");
    Tap("element");
    // With IsRepeat on, a short tap isn't reported as OnPress.
    EXPECT_EQ(Heard(), "OnDown, OnUp");
}

TEST_F(PointerTriggerTest, APressEndsWhenTheFingerOrTheElementLeaves) {
    Press("element");
    InputFeed::FingerMove(1, {80, 375});
    Loop.Run();
    Release();
    EXPECT_EQ(Heard(), "OnDown, OnUp");  // a drag

    Press("element");
    InputFeed::FingerMove(1, {667, 75});
    Loop.Run();
    // Coming back doesn't revive the press, even after a second.
    InputFeed::FingerMove(1, {67, 375});
    Wait(1);
    Release();
    EXPECT_EQ(Heard(), "OnDown, OnUp");

    Run("trigger.IsRepeat = true");
    Press("element");
    Run("element:SetActive(false)");
    Release();
    Run("element:SetActive(true)");
    Wait(1);
    // Switching the element off ends the press without OnUp, and nothing repeats once it is on
    // again.
    EXPECT_EQ(Heard(), "OnDown");
}

TEST_F(PointerTriggerTest, AFailingListenerLeavesNoPressBehind) {
    Run("trigger.OnPress = function() error('torn') end");
    Tap("element");
    Wait(1);
    // The error comes before OnUp could be told.
    EXPECT_EQ(Heard(), "OnDown");
    Run("trigger.OnPress = nil trigger.OnLongPress = function() hear('once') error('torn') end");
    Press("element");
    Wait(1);
    Release();
    // Heard once, so a long press that failed isn't tried again in the following frames.
    EXPECT_EQ(Heard(), "OnDown, once, OnUp");
}

TEST_F(PointerTriggerTest, ReportsClicks) {
    AddControl<PointerTrigger>("picture");
    // Passes on whatever arguments come, so the result also shows that the listener gets none.
    Run("picture:GetComponent(PointerTrigger).OnClick:Add(function(...) hear('click', ...) end)");
    Tap("picture");
    Run("picture:GetComponent(PointerTrigger):OnPointerClick(PointerEvent.New())");
    EXPECT_EQ(Heard(), "click, click");
}

}  // namespace
