/*
 * Clicks DelayLuaFun objects that hold a script function and counts the calls that get through,
 * while a frame loop moves game time on in fixed steps. Invoke obeys a pause that the static
 * functions IsInCountDown and ClearTime work on too, and InvokeToggle obeys a pause that stays
 * with its object. The expectations depend on how many frames ran before them.
 */
#include "client/scripting/timers/DelayLuaFun.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

using DelayLuaFunTest = ScriptFixture;

// Frames last 0.2 s, exactly as long as the pause between clicks, DelayLuaFun::Interval.
TEST_F(DelayLuaFunTest, ClicksPassAtTheEndOfThePauseAndTogglesBehindIt) {
    FrameLoop loop(0.2);
    Run("calls = 0 function count() calls = calls + 1 end");
    const auto button = DelayLuaFun::Get(), toggle = DelayLuaFun::Get();
    button->Func = toggle->Func = State->Find("count").As<ScriptFunction>();
    const auto press = [&] {
        button->Invoke({});
        toggle->InvokeToggle({});
        return Run("local n = calls calls = 0 return n");
    };
    loop.Run();
    EXPECT_EQ(press(), "0");  // at game time 0, as if there had just been a click
    EXPECT_EQ(Run("return DelayLuaFun.IsInCountDown()"), "True");
    loop.Run();
    EXPECT_TRUE(button->CanInvoke());
    EXPECT_FALSE(toggle->CanInvokeToggle());
    EXPECT_EQ(press(), "1");
    EXPECT_EQ(press(), "0");
    Run("DelayLuaFun.ClearTime()");
    EXPECT_EQ(press(), "1");

    Clock::SetTimeScale(0);
    // With a time scale of 0, five frames add no game time, so the pause goes on. The three frames
    // at scale 1 add 0.6 s, which is enough for both objects.
    loop.Run(5);
    EXPECT_FALSE(button->CanInvoke());
    Clock::SetTimeScale(1);
    loop.Run(3);
    EXPECT_EQ(press(), "2");
}

TEST_F(DelayLuaFunTest, ComesOutOfThePoolAsNewButForItsOwnPause) {
    FrameLoop loop(0.3);
    loop.Run(2);
    const auto used = DelayLuaFun::Get();
    used->Func = State->Find("print").As<ScriptFunction>();
    // This second handle to the function turns empty on Release too, so Release ends the function
    // itself and doesn't just clear Func.
    const ScriptFunction function = used->Func;
    used->EnableDelay = false;
    EXPECT_TRUE(used->InvokeToggle({}));
    used->Release();
    EXPECT_FALSE(function);

    const auto again = DelayLuaFun::Get();
    EXPECT_EQ(again, used);
    EXPECT_TRUE(again->EnableDelay);
    // No frame has run since InvokeToggle above, and going through the pool doesn't end that
    // pause.
    EXPECT_FALSE(again->CanInvokeToggle());
    again->Invoke({});  // starts the pause between clicks, even without a function
    EXPECT_TRUE(DelayLuaFun::IsInCountDown());
    EXPECT_EQ(Run("DelayLuaFun.New() return DelayLuaFun.New(1)"), "invalid arguments to ctor method: DelayLuaFun.New");
}
