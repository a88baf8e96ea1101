/*
 * Registers logic frames with script timers and notes at which logic frame the callback hears of
 * them. The first test steps a NormalScriptTimer by hand, and the second lets a running game drive
 * the timers that scripts reach through LuaHelper. The callback belongs to ScriptTimer as a whole,
 * so registering another one replaces it for the timers that follow.
 */
#include "client/scripting/timers/NormalScriptTimer.h"

#include "client/boot/GameManager.h"
#include "engine/base/Format.h"
#include "tests/ui/panels/ScriptPanel.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Three steps make a logic frame.
void StepTo(NormalScriptTimer& timer, int logicFrame) {
    // The count goes on where the last call stopped: at logic frame 4, twelve steps are over and
    // the next one is 13.
    for (std::uint64_t count = 3 * static_cast<std::uint64_t>(timer.GetLogicFrame()) + 1; timer.GetLogicFrame() < logicFrame; ++count)
        timer.OnUnscaledFixedUpdate(count);
}

}  // namespace

TEST(ScriptTimer, WakesOnceForEachFrameWhateverItsCallbackDoes) {
    NormalScriptTimer timer;
    const auto note = [&](double frame, bool) { See(Format("{0} at {1}", frame, timer.GetLogicFrame())); };
    ScriptTimer::RegisterOnTimeCallback(note);
    EXPECT_EQ(timer.RegisterAfter(2), 2u);
    EXPECT_EQ(timer.RegisterAfter(2), 2u);
    timer.RegisterAfter(0);
    timer.RegisterAfter(-1);
    StepTo(timer, 4);
    EXPECT_THAT(Happened(), ElementsAre("0 at 1", "2 at 2"));

    ScriptTimer::RegisterOnTimeCallback([&](double frame, bool scalable) {
        note(frame, scalable);
        timer.RegisterAfter(0);  // leads to a second call in this logic frame, but not to a third one
        throw std::runtime_error("broken");
    });
    // At logic frame 4 this means frame 3, which is past and therefore wakes at the next one, 5.
    // The callback then asks for frame 5 itself and is called again at once, although it threw.
    timer.RegisterAfter(-1);
    StepTo(timer, 7);
    EXPECT_THAT(Happened(), ElementsAre("3 at 5", "5 at 5"));

    // Called for frame 8 at 8, it registers 7, and called for 7 it registers 8 again.
    ScriptTimer::RegisterOnTimeCallback([&](double frame, bool) { timer.RegisterAfter(frame < timer.GetLogicFrame() ? 0 : -1); });
    timer.RegisterAfter(1);
    StepTo(timer, 8);  // ends, although this frame and the one before register each other without end
    timer.Reset();

    timer.RegisterAfter(1);
    timer.Reset();
    StepTo(timer, 10);
    EXPECT_THAT(Happened(), IsEmpty());
}

class ScriptTimers : public ScriptPanel {};

TEST_F(ScriptTimers, CountRealTimeAndGameTime) {
    GameManager* const game = GameManager::Instance().Get();
    Set("game", game);
    // The table has one name, under the number of the real-time point. The game-time point is
    // heard under that name too, so both have the same number and 10.9 counts as 10.
    EXPECT_EQ(Run("LuaHelper.RegesiterTimerCallBack(function(frame, isScalable) hear(names[frame], isScalable) end) "
                  "names = {} "
                  "names[LuaHelper.RegisterNormalTimePoint(10.9)] = 'soon' "
                  "return LuaHelper.RegisterScalableTimePoint(10)"),
              std::to_string(game->GetBattleLogicFrame() + 10));
    // Ten logic frames last about half a second. Real time reaches its point while game time
    // stands still. At scale 2, game time then needs only about 0.25 s, between the waits of 0.2 s
    // and 0.35 s in all.
    game->SetTimeScale(0);
    Wait(0.45);
    EXPECT_EQ(Heard(), "");
    Wait(0.1);
    EXPECT_EQ(Heard(), "soon false");
    game->SetTimeScale(2);
    const std::string before = Run("return game:GetBattleLogicFrame()");
    Wait(0.2);
    EXPECT_EQ(Heard(), "");
    Wait(0.15);
    EXPECT_EQ(Heard(), "soon true");
    EXPECT_GT(game->GetBattleLogicFrame(), std::stoi(before));
}
