/*
 * Tests how routines, which are coroutines hosted by a component, and delayed calls behave over
 * real frames. Most tests start them on Host, run Loop for some frames and compare what See
 * recorded, errors of the log included, with an expected list. Each entry begins with its frame's
 * number, so that a list checks order and time at once. Frames last 1/60 s unless a test changes
 * that, and tests on Work begin at frame 10: a wait of 0.05 s started there ends in frame 13. Seen
 * empties the shared list, so a check covers only what came after the previous one.
 */
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include "engine/frame/Routines.h"
#include "engine/log/Log.h"

#include <gmock/gmock.h>

#include <limits>
#include <stdexcept>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Records errors of the log with See, so that tests find them in order with everything else that happens.
class LogWitness {
public:
    LogWitness()
        : m_Number(Log::AddListener([](const Log::Entry& entry) {
              // Only the first line of a message is kept, which leaves out details such as a call
              // stack. Without a line break, find gives npos and substr takes the whole text.
              if (entry.Kind >= Log::Level::Error)
                  See("log: " + entry.Text.substr(0, entry.Text.find('\n')));
          })) {}
    // The list behind See is shared by all tests. A listener left behind would go on adding lines
    // to it, and later tests would find their errors recorded twice.
    ~LogWitness() { Log::RemoveListener(m_Number); }

private:
    int m_Number;
};

class Work : public testing::Test {
protected:
    // Drops what Host recorded while it was created and started, so that a test's first list holds
    // only what the test itself caused.
    void SetUp() override {
        Loop.RunTo(10);
        Seen();
    }

    // Members are built in this order, so the main loop is started before Host is created, and it
    // is destroyed last.
    FrameLoop Loop;
    Witness* Host = Witness::Create("Host");
    LogWitness Errors;
};

class RoutineTest : public Work {};
class DelayedCallTest : public Work {};
class RoutineScriptTest : public ScriptFixture {};

class AlarmClock : public Behaviour {
public:
    void Ring() { See("rings"); }

private:
    static const Class<AlarmClock> s_Class;
};
// Delayed calls can find Ring by its text only because it is registered here. The class's text
// name is the one that error messages show.
const Class<AlarmClock> AlarmClock::s_Class("Test.AlarmClock", [](Builder<AlarmClock>& c) {
    c.Base<Behaviour>();
    c.Function("Ring", &AlarmClock::Ring);
});

// Takes its parameters by value, since the coroutine's frame then holds copies that outlast the
// caller's temporaries. A RoutineHandle can be given as the wait, too: the routine then waits for
// the end of that other one.
Routine After(std::string what, Wait wait) {
    co_await wait;
    See(what);
}

// The co_return makes this a coroutine although it has nothing to wait for, so it ends within its
// first stage.
Routine AtOnce(std::string what) {
    See(what);
    co_return;
}

Routine FailAfter(Wait wait) {
    co_await wait;
    throw std::runtime_error("broken");
}

}  // namespace

TEST_F(RoutineTest, ItsFirstStageRunsInsideTheStartCallAlsoWhenCallsAreNested) {
    // The host is an argument and not a capture: arguments by value are copied into the
    // coroutine's frame, while captures stay in the lambda object and are gone with it.
    static const auto outer = [](Ref<Witness> host) -> Routine {
        See("first stage");
        host->StartRoutine(After("inner", NextFrame()));
        EXPECT_TRUE(host->StartRoutine(AtOnce("whole routine")).HasEnded());
        co_await NextFrame();
        See("second stage");
    };
    EXPECT_FALSE(Host->StartRoutine(outer(Host)).HasEnded());
    See("started");
    Loop.Run(2);
    // In frame 11 the outer routine goes first although the inner one came to its wait earlier.
    // What counts is the order of the start calls, and the outer call began first.
    EXPECT_THAT(Seen(), ElementsAre("10 first stage", "10 whole routine", "10 started", "11 second stage", "11 inner"));
}

TEST_F(RoutineTest, ThoseThatWaitForSecondsGoOnByDueTimeBeforeAllOthersInOrderOfStarting) {
    const Wait shared = Seconds(0.1f);  // six frames
    Host->StartRoutine(After("first, 0.1 s", shared));
    Loop.Run(3);
    Host->StartRoutine(After("late, condition", Until([] { return Clock::FrameCount() >= 19; })));
    Host->StartRoutine(After("late, 0.1 s", shared));
    // These start in frame 13. 0.07 s are 4.2 frames, rounded up to 5, so this one is due in frame
    // 18. 0.095 s are 5.7 frames and end in frame 19, like 0.1 s, but are due earlier and so go
    // first despite the later start.
    Host->StartRoutine(After("late, 0.07 s", Seconds(0.07f)));
    Host->StartRoutine(After("late, 0.095 s", Seconds(0.095f)));
    Host->StartRoutine(After("never", Seconds(std::numeric_limits<float>::infinity())));
    Loop.RunTo(18);
    // Starts in frame 18 and is ready in 19 together with the condition, which was started before
    // it and therefore precedes it.
    Host->StartRoutine(After("last", NextFrame()));
    Loop.RunTo(100);
    EXPECT_THAT(
        Seen(), ElementsAre("16 first, 0.1 s", "18 late, 0.07 s", "19 late, 0.095 s", "19 late, 0.1 s", "19 late, condition", "19 last"));
}

TEST_F(RoutineTest, ShortWaitsTakeTheSameNumberOfFramesAtAnyTimeOfTheGame) {
    static int s_Ended;
    static const auto wait = []() -> Routine {
        const int start = Clock::FrameCount();
        co_await Seconds(0.05f);
        EXPECT_EQ(Clock::FrameCount() - start, 3);
        ++s_Ended;
    };
    // One routine starts per frame while the clock's time grows. Rounding of ever larger times
    // must not turn the three frames of 0.05 s into two or four.
    for (int i = 0; i < 20'000; ++i) {
        Host->StartRoutine(wait());
        Loop.Run();
    }
    // Routines start in frames 10 to 20'009 and the last frame is 20'010. Those started up to
    // frame 20'007 have ended, so two are still waiting.
    EXPECT_EQ(s_Ended, 20'000 - 3 + 1);
}

TEST_F(RoutineTest, AConditionIsAskedOnceAFrameFromTheNextOneOn) {
    static const auto wait = []() -> Routine {
        co_await Until([] {
            See("asked");
            return Clock::FrameCount() == 13;
        });
        See("goes on");
    };
    // The condition isn't asked inside the start call, hence no entry for frame 10. Once it holds,
    // the routine goes on in the same frame.
    Host->StartRoutine(wait());
    Loop.RunTo(15);
    EXPECT_THAT(Seen(), ElementsAre("11 asked", "12 asked", "13 asked", "13 goes on"));
}

TEST_F(RoutineTest, WhoeverWaitsForAnotherGoesOnWhenThatHasEnded) {
    static const auto outer = [](Ref<Witness> host) -> Routine {
        // A routine can be awaited without a start call of its own. This one ends without waiting,
        // so the outer one isn't held up for a frame.
        co_await AtOnce("no wait");
        See("same frame");
        co_await After("inner", NextFrame());
        See("with its end");
        // Starts in frame 11. 0.03 s are 1.8 frames, rounded up to 2, so it ends in frame 13,
        // after "another" in 12.
        const RoutineHandle handle = host->StartRoutine(After("started", Seconds(0.03f)));
        host->StartRoutine(After("another", NextFrame()));
        co_await handle;
        See("with its end, too");
        co_await handle;
        See("no wait for an ended one");
    };
    Host->StartRoutine(outer(Host));
    Loop.RunTo(20);
    EXPECT_THAT(Seen(), ElementsAre("10 no wait", "10 same frame", "11 inner", "11 with its end", "12 another", "13 started",
                                    "13 with its end, too", "13 no wait for an ended one"));
}

TEST_F(RoutineTest, ManyMayStandInOneAnother) {
    struct Chain : std::enable_shared_from_this<Chain> {
        Routine Run(int depth) {
            // Each level awaits the next, down to depth 0, which alone waits for a frame. Nested
            // C++ calls for starting, resuming or freeing them would need a stack 100'000 levels
            // deep.
            if (depth > 0)
                co_await Run(depth - 1);
            else
                co_await NextFrame();
            ++Ended;
        }
        int Ended = 0;
    };
    const auto chain = std::make_shared<Chain>();
    Host->StartRoutine(chain->Run(100'000));
    EXPECT_EQ(chain->Ended, 0);
    Loop.Run();
    EXPECT_EQ(chain->Ended, 100'001);

    // Stops the outermost level while the innermost waits. Routines keep the object that made them
    // alive, so a use count of 1 shows that all their frames are gone and only the test's own
    // pointer is left.
    Host->StopRoutine(Host->StartRoutine(chain->Run(100'000)));
    EXPECT_EQ(chain.use_count(), 1);
}

TEST_F(RoutineTest, AFailureIsLoggedEndsItAndHoldsUpWhoeverWaitsForIt) {
    static const auto outer = [](Wait wait) -> Routine {
        co_await FailAfter(wait);
        See("never");
    };
    static const auto failAtOnce = []() -> Routine {
        // Without the co_return after it this lambda would be no coroutine, and the exception
        // would leave the call of failAtOnce itself instead of the routine's first stage.
        throw std::runtime_error("broken at once");
        co_return;
    };
    Host->StartRoutine(failAtOnce());
    const RoutineHandle failing = Host->StartRoutine(outer(NextFrame()));
    // Waits for a routine that is held up by the failure of its inner one. As that doesn't count
    // as an end, this one waits on, too.
    Host->StartRoutine(After("never", failing));
    Host->StartRoutine(After("goes on", NextFrame()));
    static const auto badCondition = []() -> Routine {
        co_await Until([]() -> bool { throw std::runtime_error("broken condition"); });
        See("never");
    };
    Host->StartRoutine(badCondition());
    Loop.RunTo(20);
    // The outer routine didn't fail itself: it still stands at its co_await, so it hasn't ended
    // and nobody is told that it has.
    EXPECT_FALSE(failing.HasEnded());
    EXPECT_THAT(Seen(), ElementsAre("10 log: broken at once", "11 log: broken", "11 goes on", "11 log: broken condition"));
}

TEST_F(RoutineTest, AStoppedOneGoesNoFurtherThanItsPresentStage) {
    struct Local {
        std::string Name;
        ~Local() { See("forgets " + Name); }
    };
    static const auto inner = []() -> Routine {
        const Local local{"inner"};
        co_await NextFrame();
        See("never");
    };
    static const auto outer = []() -> Routine {
        const Local local{"outer"};
        co_await inner();
        See("never");
    };
    const RoutineHandle handle = Host->StartRoutine(outer());
    const RoutineHandle independent = Host->StartRoutine(After("independent", NextFrame()));
    Host->StartRoutine(After("never", handle));
    const RoutineHandle waiting = Host->StartRoutine(After("never", independent));
    // Stopping the one that waits leaves the one it waited for running: "independent" still comes
    // in frame 11.
    Host->StopRoutine(waiting);
    Host->StopRoutine(handle);
    // Stopping a routine a second time has no effect.
    Host->StopRoutine(handle);
    // The local variables of both nested routines are destroyed within StopRoutine, not at the
    // next frame. Which of the two goes first is left open.
    EXPECT_THAT(Seen(), testing::UnorderedElementsAre("10 forgets inner", "10 forgets outer"));

    static const auto stopsAll = [](Ref<Witness> host) -> Routine {
        const Local local{"itself"};
        co_await NextFrame();
        // Ends the three routines started below before their turn in frame 11 or 12 comes. The
        // caller itself runs on to its next co_await, where its frame is destroyed and "itself" is
        // forgotten.
        host->StopAllRoutines();
        See("goes on to its next wait");
        co_await NextFrame();
        See("never");
    };
    Host->StartRoutine(stopsAll(Host));
    Host->StartRoutine(After("never", NextFrame()));
    Host->StartRoutine(After("never", Seconds(0.02f)));
    Host->StartRoutine(After("never", EndOfFrame()));
    Loop.RunTo(20);
    EXPECT_THAT(Seen(), ElementsAre("11 independent", "11 goes on to its next wait", "11 forgets itself"));
}

TEST_F(RoutineTest, AConditionMayStopItsOwnRoutine) {
    static const auto wait = [](Ref<Witness> host, std::string text) -> Routine {
        // The condition uses its captured text after it has stopped the routine that holds it, so
        // the captures must outlive the call. The text is long enough to be kept on the heap,
        // where a use after its release is more likely to show. The returned true doesn't revive
        // the routine.
        co_await Until([host, text = std::move(text)] {
            host->StopAllRoutines();
            See(text);
            return true;
        });
        See("never");
    };
    Host->StartRoutine(wait(Host, "a text that is too long to stand in its string"));
    Loop.Run(3);
    EXPECT_THAT(Seen(), ElementsAre("11 a text that is too long to stand in its string"));
}

TEST_F(RoutineTest, ItEndsWhenItsObjectIsSwitchedOffButNotWithItsComponentAlone) {
    Host->StartRoutine(After("goes on", Seconds(0.02f)));
    // Switches off the component alone. The routine goes on, and 0.02 s, 1.2 frames, end in frame
    // 12.
    Host->SetEnabled(false);
    Loop.RunTo(12);
    EXPECT_THAT(Seen(), ElementsAre("10 Host is disabled", "12 goes on"));

    SceneObject* parent = SceneObject::Create("Parent");
    Host->GetSceneObject().SetParent(parent);
    Host->StartRoutine(After("never", NextFrame()));
    // Switching off a parent makes Host's object inactive as well and ends its routine at once.
    // Switching it on again doesn't bring the routine back.
    parent->SetActive(false);
    parent->SetActive(true);
    Loop.Run(2);
    parent->SetActive(false);
    Host->StartRoutine(After("never", NextFrame()));
    EXPECT_THAT(Seen(), ElementsAre("14 log: A routine can't start on 'Host': it is not active"));
}

TEST_F(RoutineTest, OnWhatIsAboutToBeRemovedItComesToItsFirstWait) {
    static const auto routine = []() -> Routine {
        See("first stage");
        co_await EndOfFrame();
        See("second stage");
    };
    Witness* const child = Witness::Create("Child");
    child->GetSceneObject().SetParent(&Host->GetSceneObject());
    // Destroy only marks the objects for removal, the child along with its parent, so the child
    // can still be used in this frame.
    Destroy(&Host->GetSceneObject());
    Seen();
    EXPECT_TRUE(child->StartRoutine(routine()));
    // Called by hand, without a whole frame. The routine waits for just this moment, yet its
    // second stage doesn't run.
    Routines::ResumeAtEndOfFrame();
    EXPECT_THAT(Seen(), ElementsAre("10 first stage"));
}

TEST_F(RoutineTest, ItKeepsItsMakerInMemoryAlsoWhenThatIsDestroyed) {
    struct Maker : std::enable_shared_from_this<Maker> {
        ~Maker() { See("maker goes"); }
        Routine Run() {
            co_await NextFrame();
            See(Text);
        }
        std::string Text = "still there";
    };
    // The only shared pointer to the Maker is a temporary that ends with this statement. The
    // routine keeps the object alive until its own end in frame 11.
    Host->StartRoutine(std::make_shared<Maker>()->Run());
    Loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("11 still there", "11 maker goes"));

    static const auto destroysItsHost = [](Ref<Witness> host) -> Routine {
        co_await NextFrame();
        // The stage under way runs to its end although its host is gone. The next co_await is then
        // its last.
        DestroyNow(&host->GetSceneObject());
        See("ends its stage");
        co_await NextFrame();
        See("never");
    };
    Host->StartRoutine(destroysItsHost(Host));
    Loop.Run(3);
    EXPECT_THAT(Seen(), ElementsAre("12 Host is disabled", "12 Host is destroyed", "12 ends its stage"));
}

TEST_F(RoutineTest, CanWaitForPhysicsStepsAndTheEndOfTheFrame) {
    static const auto steps = []() -> Routine {
        for (int i = 0; i < 3; ++i) {
            co_await NextPhysicsStep();
            See("step");
        }
        co_await EndOfFrame();
        See("end");
        co_await EndOfFrame();
        See("end");
    };
    // Runs a frame of the usual length before the next line makes frames longer.
    Loop.Run();
    Clock::SetFixedFrameTime(0.04);  // two steps a frame
    Host->StartRoutine(steps());
    Loop.RunTo(16);
    // The third step is the first of the two in frame 13. The end of that same frame still counts
    // for the first EndOfFrame, while the second one, awaited during it, has to wait for frame 14.
    EXPECT_THAT(Seen(), ElementsAre("12 step", "12 step", "13 step", "13 end", "14 end"));
}

TEST_F(RoutineTest, CanBeAdvancedByHandWithoutBeingStarted) {
    static const auto count = []() -> Routine {
        See("one");
        co_await Seconds(5);
        See("two");
    };
    const Routine routine = count();
    // Making a routine runs none of its code, and a frame doesn't either as long as nobody starts
    // it.
    Loop.Run();
    EXPECT_THAT(Seen(), IsEmpty());
    RoutineState& state = *routine.State();
    // Advance runs one stage: it returns true if the routine stopped at a wait, which Current then
    // holds, and false once it has ended. The caller has to heed the wait; here the 5 seconds are
    // simply skipped. A further call does nothing.
    EXPECT_TRUE(state.Advance());
    EXPECT_EQ(state.Current().Amount, 5);
    EXPECT_FALSE(state.Advance());
    EXPECT_FALSE(state.Advance());
    EXPECT_THAT(Seen(), ElementsAre("11 one", "11 two"));
    EXPECT_TRUE(state.HasEnded());
}

TEST_F(RoutineTest, NobodyAdvancesOneThatIsUnderWay) {
    static std::shared_ptr<RoutineState> s_Self;
    static const auto meddler = [](Ref<Witness> host) -> Routine {
        // Runs while s_Self is inside its own stage, where a second Advance would resume a
        // coroutine that isn't suspended, which C++ leaves undefined.
        EXPECT_THROW(s_Self->Advance(), std::logic_error);
        host->StartRoutine(Routine(s_Self));  // doesn't start it again, but logs an error
        co_await Seconds(0.05f);
        See("waited");
    };
    const Routine started = meddler(Host), byHand = meddler(Host);
    s_Self = started.State();
    const RoutineHandle handle = Host->StartRoutine(started);
    // Now the routine is suspended, but it was started and belongs to the frame loop, so advancing
    // it by hand is still refused.
    EXPECT_THROW(s_Self->Advance(), std::logic_error);
    s_Self = byHand.State();
    // This one was never started. Its first stage runs the same two attempts on itself, which
    // gives the second logged error.
    EXPECT_TRUE(s_Self->Advance());
    // The static pointer would otherwise keep the routine's state beyond the end of the test.
    s_Self = nullptr;
    EXPECT_THAT(Seen(), ElementsAre("10 log: A routine can't start twice: make a new one for each run",
                                    "10 log: A routine can't start twice: make a new one for each run"));
    Host->StopRoutine(handle);
    Loop.Run(10);
    EXPECT_THAT(Seen(), IsEmpty());
}

TEST_F(RoutineTest, AConditionMayDestroyItsHostAndFail) {
    static const auto wait = [](Ref<Witness> host) -> Routine {
        // Destroying the host takes away the routine whose condition is just being asked. The
        // exception thrown after that must still reach the log.
        co_await Until([host]() -> bool {
            DestroyNow(&host->GetSceneObject());
            throw std::runtime_error("broken");
        });
        See("never");
    };
    Host->StartRoutine(wait(Host));
    Loop.Run(3);
    EXPECT_THAT(Seen(), ElementsAre("11 Host is disabled", "11 Host is destroyed", "11 log: broken"));
}

TEST_F(DelayedCallTest, GoesOnWhileItsObjectIsInactiveAndEndsWithIt) {
    Host->CallLater("once", 0.05f, [] { See("once"); });
    // Due after 1.8 frames, in frame 12, and then every three frames: 15, 18. The other two are
    // first due in frame 13.
    Host->CallRepeatedly("often", 0.03f, 0.05f, [] { See("often"); });
    Host->CallRepeatedly("broken", 0.05f, 0.05f, [] { throw std::runtime_error("broken"); });
    Host->GetSceneObject().SetActive(false);
    Seen();
    Loop.RunTo(17);
    // A repeated call that fails is logged and stays scheduled: "broken" comes in 13 and again in
    // 16.
    EXPECT_THAT(Seen(), ElementsAre("12 often", "13 once", "13 log: broken", "15 often", "16 log: broken"));
    EXPECT_FALSE(Host->HasCall("once"));
    EXPECT_TRUE(Host->HasCall("often"));
    // The next "often" would be due in frame 18. As the object was already inactive, only its
    // destruction is recorded.
    DestroyNow(&Host->GetSceneObject());
    Loop.RunTo(30);
    EXPECT_THAT(Seen(), ElementsAre("17 Host is destroyed"));
}

TEST_F(DelayedCallTest, IsCancelledByNameAlsoFromItself) {
    Host->CallLater("a", 0.01f, [] { See("never"); });
    Host->CallLater("a", 0.02f, [] { See("never"); });
    Host->CallLater("b", 0.03f, [] { See("b"); });
    // An interval of 0 means once a frame, beginning with the next one.
    Host->CallRepeatedly("c", 0, 0, [this] {
        See("c");
        // Cancels the call that is running, so its function must survive until it returns. The new
        // call of the same name is made afterwards and isn't affected. Made in frame 11, it is due
        // after 11.6 frames' time and precedes "b", due after 11.8.
        Host->CancelCalls("c");
        Host->CallLater("c", 0.01f, [] { See("c anew"); });
    });
    Host->CancelCalls("a");
    Loop.RunTo(20);
    EXPECT_THAT(Seen(), ElementsAre("11 c", "12 c anew", "12 b"));
}

// Destroying a component cancels its delayed calls. The destructor of an object that such a call captured may try to start new calls and
// routines on the component, and so may code that still has a Keep of it.
TEST_F(DelayedCallTest, NeverStartsOnADestroyedComponent) {
    const struct CallsAnew {
        Witness* Of;
        ~CallsAnew() {
            Of->CallLater("anew", 0, [] { See("never"); });
            Of->StartRoutine(After("never", NextFrame()));
        }
    }* const last = new CallsAnew{Host};
    // The captured pointer is the sole owner of the CallsAnew object, so its destructor runs when
    // the call is cancelled, in the midst of the component's destruction.
    Host->CallLater("first", 1, [last = std::shared_ptr<const CallsAnew>(last)] {});
    const Keep<Witness> kept = Host;
    DestroyNow(&Host->GetSceneObject());
    kept->CallRepeatedly("later", 0, 0, [] { See("never"); });
    Loop.Run(3);
    // What the destructor tried leaves neither a run nor an error. Only the later attempt through
    // the kept pointer is logged.
    EXPECT_THAT(
        Seen(), ElementsAre("10 Host is disabled", "10 Host is destroyed", "10 log: 'later' can't be called later on a missing object"));
}

TEST_F(DelayedCallTest, ReachesAMethodByItsRegisteredName) {
    AlarmClock* clock = Host->GetSceneObject().AddComponent<AlarmClock>();
    clock->CallRepeatedly("Ring", 0.01f, 0.03f);
    // No such method is registered. That is found out when the call is due, in frame 11, and not
    // here.
    clock->CallLater("Swing", 0.01f);
    Loop.RunTo(14);
    EXPECT_THAT(Seen(), ElementsAre("11 rings", "11 log: Test.AlarmClock has registered no method Swing", "13 rings"));
    EXPECT_TRUE(clock->HasCall("Ring"));
}

TEST_F(RoutineScriptTest, ScriptsCanAdvanceOneButNotBeginItAgain) {
    // Yield stops the coroutine once, so the first Advance gives true and the second, which
    // reaches its end, false.
    EXPECT_EQ(Run("local routine = WrapLuaCoroutine(function() Yield() end)"
                  " return table.concat({tostring(routine:Advance()), tostring(routine:Advance())}, ' ')"),
              "true false");
    EXPECT_THAT(
        Run("local routine = WrapLuaCoroutine(function() end) routine:Dispose() routine:Reset()"), testing::StartsWith("Not supported"));
}

TEST_F(RoutineScriptTest, AnErrorOfAScriptIsLoggedWithWhereItHappened) {
    FrameLoop loop;
    Witness::Create("Host")->CallLater("call", 0, [this] { State->DoString("local function f() error('wrong') end f()", "chunk"); });
    loop.Run(3);
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_THAT(Logged[0].Text, testing::HasSubstr("in function 'f'"));
    // The message names the class, the call and the object, after the script's own call stack with
    // f in it.
    EXPECT_THAT(Logged[0].Text, testing::EndsWith("in Witness.call of Host"));
}

TEST_F(RoutineTest, ManyMayWaitForEachOther) {
    constexpr auto wait = [](RoutineHandle other) -> Routine { co_await other; };
    RoutineHandle last = Host->StartRoutine(After("first", NextFrame()));
    // Builds a chain in which two routines wait for each link: the next link and one that nobody
    // waits for. The end of "first" sets off 200'000 others, which must not be resumed in nested
    // C++ calls.
    for (int i = 0; i < 100'000; ++i) {
        const RoutineHandle before = last;
        last = Host->StartRoutine(wait(before));
        Host->StartRoutine(wait(before));
    }
    // This lambda object is gone after the statement. That does no harm, since it captures nothing
    // and its argument lives in the coroutine's frame.
    Host->StartRoutine([](RoutineHandle other) -> Routine {
        co_await other;
        See("last");
    }(last));
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("first", "last"));
}
