/*
 * Drives single timers, then a timer manager, with chosen frame times, and compares the exact
 * order of the callbacks. A timer's calls become one string; the manager's become a list with the
 * frame's number in front. Time is judged as it stood before the update: with a trigger time of 1
 * and updates of 0.5, the third update is the first to call back. Later tests change, force and
 * destroy the manager's list from within callbacks.
 */
#include "client/anim/TimerMgr.h"

#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <gmock/gmock.h>

#include <stdexcept>
#include <string>
#include <vector>

using testing::ElementsAre;

namespace {

// Writes into Heard what the timer calls: I, U with the step's seconds, and E for its virtual functions; i, u and e for the callbacks of
// its events. A space follows each update.
class LoudTimer : public Timer {
public:
    LoudTimer(float triggerTime, float holdTime, float stepTime) : Timer(triggerTime, holdTime, stepTime) {
        EventInit.Add([this] { Heard += "i"; });
        EventUpdate.Add([this] { Heard += "u"; });
        EventEnd.Add([this] { Heard += "e"; });
    }
    std::string After(const std::vector<float>& updates) {
        Heard.clear();
        for (const float deltaTime : updates) {
            Update(deltaTime);
            Heard += " ";
        }
        return Heard;
    }
    std::string Heard;

protected:
    void OnTimerInit() override { Heard += "I"; }
    void OnTimerUpdate(float stepTime) override { Heard += "U" + ToText(stepTime); }
    void OnTimerEnd() override { Heard += "E"; }
};

std::vector<float> Times(int count, float deltaTime) { return std::vector<float>(static_cast<std::size_t>(count), deltaTime); }

}  // namespace

TEST(Timer, TurnsTheTimeOfUpdatesIntoSteps) {
    struct Case {
        float Trigger, Hold, Step;
        std::vector<float> Updates;
        std::string Heard;
    };
    // In the case that repeats for ever, steps are due at 0, 0.5, 1 and 1.5 s. Updates of 0.2 s
    // see 0, 0.2, 0.4 and so on, so the steps fall in updates 1, 4, 6 and 9. After the frame of 10
    // s, the end callbacks run after the first of the three late steps, not after the last.
    const Case cases[] = {
        {0, 0, -1, Times(2, 0.016f), "IiU0.016uEe  "},
        {1, 0, -1, Times(4, 0.5f), "  IiU0.5uEe  "},
        {-5, 0, -1, Times(1, 0.5f), "IiU0.5uEe "},
        {0, 1, -1, Times(4, 0.5f), "IiU0.5u U0.5u U0.5uEe  "},
        // A timer that repeats for ever.
        {0, -1, 0.5f, Times(9, 0.2f), "IiU0.5u   U0.5u  U0.5u   U0.5u "},
        // The update after a long frame brings all steps that were due in the hold time, and only those.
        {0, 3, 1, {0.1f, 10, 0.1f, 0.1f}, "IiU1u  U1uEeU1uU1u  "},
        // No step falls on the end, so the end callbacks don't run.
        {0, 3.5f, 1, Times(16, 0.25f), "IiU1u    U1u    U1u    U1u    "},
    };
    for (const Case& test : cases) {
        LoudTimer timer(test.Trigger, test.Hold, test.Step);
        EXPECT_EQ(timer.After(test.Updates), test.Heard) << test.Trigger << ", " << test.Hold << ", " << test.Step;
        EXPECT_EQ(timer.IsFinish(), test.Hold >= 0);
    }
}

TEST(Timer, StopsWaitsAndStartsAnewWhenAsked) {
    LoudTimer timer(0, -1, 0.5f);
    EXPECT_EQ(timer.After({0.5f, 0.5f}), "IiU0.5u U0.5u ");
    timer.ResetTriggerTime(2);
    EXPECT_EQ(timer.GetTriggerReleaseTime(), 2);
    EXPECT_EQ(timer.After(Times(5, 0.5f)), "    U0.5u ");
    EXPECT_EQ(timer.GetTriggerReleaseTime(), -0.5f);
    // Stopped from outside, a timer doesn't run its end callbacks. Stopped by its own step, it does.
    timer.Stop();
    EXPECT_EQ(timer.After({0.5f}), " ");
    timer.Restart(0, -1, -1);
    timer.EventUpdate.Add([&] { timer.Stop(); });
    EXPECT_EQ(timer.After({0.5f, 0.5f}), "IiU0.5uEe  ");
    // A new hold time doesn't wake a finished timer. Restart does, and it keeps the callbacks
    // added before.
    timer.ResetHoldTime(1);
    EXPECT_TRUE(timer.IsFinish());
    timer.Restart(0, 0, -1);
    EXPECT_EQ(timer.After({0.25f}), "IiU0.25uEe ");
}

TEST(Timer, RestartedByItsOwnStepItWaitsForItsTrigger) {
    LoudTimer timer(0, -1, 0.5f);
    // The update that restarts the timer already counts towards the new wait of 1 s, so only one
    // silent update follows, where a new timer has two.
    timer.EventUpdate.Add([&] { timer.Restart(1, -1, 0.5f); });
    EXPECT_EQ(timer.After(Times(5, 0.5f)), "IiU0.5u  IiU0.5u  IiU0.5u ");
}

class TimerMgrTest : public testing::Test {
protected:
    Timer::EventHandler Says(const std::string& what) {
        return [this, what] { Heard.push_back(what); };
    }
    // The number goes in before the update and comes out again if nothing was heard after it, so
    // silent frames leave no trace.
    std::vector<std::string> After(int updates, float deltaTime) {
        Heard.clear();
        for (int i = 1; i <= updates; ++i) {
            Heard.push_back(std::to_string(i));
            Timers.OnUpdate(deltaTime);
            if (Heard.back() == std::to_string(i))
                Heard.pop_back();
        }
        return Heard;
    }
    TimerMgr Timers;
    std::vector<std::string> Heard;
};

TEST_F(TimerMgrTest, CallsBackOnceForSomeTimeOrAgainAndAgain) {
    // Frame n sees (n - 1) * 0.4 s. The wait of 1 s is thus over in frame 4, at 1.2 s, and the
    // steps due at 0, 1 and 2 s fall in frames 1, 4 and 6.
    Timers.Wait(1, Says("once"));
    Timers.Wait(0.4f, 0.4f, Says("for 0.4 s"));
    Timers.Wait(0, -1, 1, Says("every second"));
    EXPECT_THAT(After(6, 0.4f),
                ElementsAre("1", "every second", "2", "for 0.4 s", "3", "for 0.4 s", "4", "once", "every second", "6", "every second"));
    ClassInfo::DescribeAll();
    SceneObject* const thing = SceneObject::Create("Thing");
    Object* given = nullptr;
    int calls = 0;
    Timers.Wait(0, thing, [&](Object* object) { given = object, ++calls; });
    Timers.Wait(0, 0, thing, [&](Object*) { ++calls; });
    Timers.Wait(0, 0, 1, thing, [&](Object*) { ++calls; });
    Timers.OnUpdate(0.1f);
    EXPECT_EQ(given, thing);
    EXPECT_EQ(calls, 3);
    // If the object is destroyed in the meantime, the callback still runs, but it is given null.
    Timers.Wait(0, thing, [&](Object* object) { given = object; });
    DestroyNow(thing);
    Timers.OnUpdate(0.1f);
    EXPECT_EQ(given, nullptr);
}

TEST_F(TimerMgrTest, ForgetsTimersOneByOneAllOrThoseThatWaitLong) {
    const auto twice = std::make_shared<Timer>(0.0f, -1.0f);
    twice->EventUpdate.Add(Says("twice"));
    Timers.AddTimer(twice);
    Timers.AddTimer(twice);
    Timers.AddTimer(nullptr);
    EXPECT_THAT(After(1, 1), ElementsAre("1", "twice", "twice"));
    // Takes out one entry, even if the same timer is in the list twice. Clear without arguments
    // empties the list but doesn't finish the timers, while Clear with a time finishes those it
    // removes, a wait of exactly that time included.
    Timers.Clear(twice);
    EXPECT_THAT(After(1, 1), ElementsAre("1", "twice"));
    Timers.Clear();
    EXPECT_TRUE(Timers.IsEmpty());
    EXPECT_FALSE(twice->IsFinish());

    const auto longest = Timers.Wait(5, Says("5 s")), edge = Timers.Wait(2, Says("2 s")), soon = Timers.Wait(1.9f, Says("1.9 s"));
    Timers.Clear(2.0f);
    EXPECT_TRUE(longest->IsFinish() && edge->IsFinish() && !soon->IsFinish());
    EXPECT_THAT(After(6, 1), ElementsAre("3", "1.9 s"));
    EXPECT_TRUE(Timers.IsEmpty());
}

TEST_F(TimerMgrTest, ForcedTimersStillCallBackInTheirTime) {
    Timers.Wait(5, Says("late"));
    // A callback that always starts the next timer.
    std::function<void()> again = [&] {
        Heard.push_back("again");
        Timers.Wait(100, again);
    };
    Timers.Wait(100, again);
    // Forcing doesn't use up a timer's wait: "late" is heard now, and again after 5 s, in frame 6.
    // A timer that a forced callback adds isn't forced as well, or this call would never return.
    Timers.ForceExecuteNow();
    EXPECT_THAT(Heard, ElementsAre("late", "again"));
    EXPECT_THAT(After(7, 1), ElementsAre("6", "late"));
}

TEST_F(TimerMgrTest, CallbacksMayChangeTheListWhileItRuns) {
    std::shared_ptr<Timer> first, third;
    // After this callback the list is second, fourth, added. The manager goes on at index 1, so
    // the last two still run in this frame.
    first = Timers.Wait(0, [&] {
        Heard.push_back("first");
        Timers.Clear(first);
        Timers.Clear(third);
        Timers.Wait(0, Says("added"));
    });
    Timers.Wait(0, Says("second"));  // moves up to the index of the first timer, which had its turn: so it runs in the next frame
    third = Timers.Wait(0, Says("third"));
    Timers.Wait(0, Says("fourth"));
    EXPECT_THAT(After(2, 1), ElementsAre("1", "first", "fourth", "added", "2", "second"));
    Timers.Clear();

    // The string lives in the callback's own capture, so reading it after Clear needs the running
    // callback to stay alive until it returns.
    Timers.Wait(0, [&, held = std::make_shared<std::string>("still there")] {
        Timers.Clear();
        Heard.push_back(*held);
    });
    Timers.Wait(0, Says("never"));
    EXPECT_THAT(After(2, 1), ElementsAre("1", "still there"));

    // A callback that always starts the next timer, due at once.
    int calls = 0;
    std::function<void()> again = [&] {
        // At the limit, ASSERT_LT returns from the lambda before the next Wait, so an endless
        // chain fails the test instead of hanging it.
        ASSERT_LT(++calls, 100'000);
        Timers.Wait(0, again);
    };
    Timers.Wait(0, again);
    Timers.Wait(0, Says("others"));
    EXPECT_THAT(After(1, 1), ElementsAre("1", "others"));
    Timers.Clear();

    // An exception only keeps the later timers from running in the same frame.
    Timers.Wait(0, [&] { throw std::runtime_error("bad"); });
    Timers.Wait(0, Says("next frame"));
    EXPECT_THROW(Timers.OnUpdate(1), std::runtime_error);
    EXPECT_THAT(After(1, 1), ElementsAre("1", "next frame"));
}

TEST_F(TimerMgrTest, ACallbackMayDestroyTheManager) {
    auto own = std::make_unique<TimerMgr>();
    own->Wait(0, [&, held = std::make_shared<std::string>("gone")] {
        // Destroys the manager while its OnUpdate is still running. OnUpdate must then return
        // without going on to the next timer.
        own = nullptr;
        Heard.push_back(*held);
    });
    own->Wait(0, Says("never"));
    own->OnUpdate(1);
    EXPECT_THAT(Heard, ElementsAre("gone"));
}
