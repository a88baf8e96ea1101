#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptBeat.h"
#include "engine/script/ScriptRoutine.h"
#include "tests/script/ScriptFixture.h"

namespace {

class Worker : public Behaviour {
public:
    Routine Work() {
        co_await Seconds(0.05f);
        co_await NextFrame();
    }

private:
    static const Class<Worker> s_Class;
};
const Class<Worker> Worker::s_Class("Test.Worker", [](Builder<Worker>& c) {
    c.Base<Behaviour>();
    c.Function("Work", &Worker::Work);
    c.Function("Call", [](ScriptFunction function) { function(); });
    c.Function("Start", [](Worker& self, Routine routine) { return self.StartRoutine(routine); });
});

}  // namespace

// Every frame lasts 1/60 s.
class ScriptRoutines : public ScriptFixture {
protected:
    ScriptRoutines() {
        Clock::SetFixedFrameTime(1.0 / 60);
        Host = SceneObject::Create("host")->AddComponent<Worker>();
        State->RegisterWaits(*Host);
        State->Globals().Set("worker", Host);
        Host->GetSceneObject().AddComponent<ScriptBeat>()->Begin();
        State->DoString(
            "frame, log = 0, {} UpdateBeat:Add(function() frame = frame + 1 end) "
            "function note(name) log[#log + 1] = name .. frame end");
        MainLoop::RunFrame();
        MainLoop::RunFrame();
    }
    // Runs a chunk of Lua code and then this many frames. Returns the names that scripts have passed to `note`, each with the number of
    // frames since the chunk: "begin0 end3".
    std::string After(int frames, const std::string& chunk) {
        Run("frame, log = 0, {} " + chunk);
        for (int i = 0; i < frames; ++i)
            MainLoop::RunFrame();
        return Run("return table.concat(log, ' ')");
    }
    Worker* Host;
};

TEST_F(ScriptRoutines, WaitsEndWhenNativeOnesDo) {
    const std::pair<const char*, const char*> cases[] = {
        {"Yield()", "1"},
        {"Yield(5)", "1"},
        {"WaitForSeconds(0)", "1"},
        {"WaitForSeconds(0.05)", "3"},
        {"WaitForEndOfFrame()", "1"},
        {"Yield(function() return true end)", "1"},
        {"Yield(function() return frame == 4 end)", "4"},
        {"Yield(worker:Work())", "4"},
        {"Yield(worker:Start(worker:Work()))", "4"},
        {"Yield(StartCoroutine(function() coroutine.step(2) end))", "3"},
        {"coroutine.wait(0.05)", "3"},
    };
    for (const auto& [wait, frame] : cases)
        EXPECT_EQ(After(6, "StartCoroutine(function() note('begin') " + std::string(wait) + " note('end') end)"),
                  "begin0 end" + std::string(frame))
            << wait;
    // As everywhere in Lua, all values but false and nil count as true for a condition.
    EXPECT_EQ(After(4,
                    "StartCoroutine(function() local found "
                    "Yield(function() found, loaded = loaded, 'it' return found end) note(found) end)"),
              "it2");
    EXPECT_THAT(After(4, "StartCoroutine(function() WaitForFixedUpdate() note('step') end)"), testing::MatchesRegex("step[01]"));
    EXPECT_EQ(Run("Yield()"), "[string \"test\"]:1: only a coroutine can wait");
}

TEST_F(ScriptRoutines, StoppedOnesGoNoFurther) {
    EXPECT_EQ(After(4,
                    "co = StartCoroutine(function() Yield() note('one') Yield() note('two') end) "
                    "StartCoroutine(function() Yield() StopCoroutine(co) end)"),
              "one1");
    EXPECT_EQ(After(3, "StartCoroutine(function() StopCoroutine(coroutine.running()) note('same') Yield() note('no') end)"), "same0");
    EXPECT_EQ(After(3, "local handle = worker:Start(WrapLuaCoroutine(function() Yield() note('no') end)) StopCoroutine(handle)"), "");
    // Coroutines that wait for a stopped or failed one never go on. Here, the first of three ends, the second fails, and the third is
    // stopped.
    EXPECT_EQ(After(5,
                    "for _, work in ipairs {Yield, function() Yield() error('broken') end, function() while true do "
                    "Yield() end end} do "
                    "local co = StartCoroutine(work) StartCoroutine(function() Yield(co) note('ended') end) "
                    "StartCoroutine(function() Yield() Yield() StopCoroutine(co) end) end"),
              "ended1");
    // Once the object of the component that runs the waits is inactive, waiting coroutines never go on.
    EXPECT_EQ(After(1, "StartCoroutine(function() coroutine.step(2) note('no') end)"), "");
    Host->GetSceneObject().SetActive(false);
    EXPECT_EQ(After(5, ""), "");
}

// Coroutines that wait for the next frame may share one native routine. They still go on in the order in which they began to wait.
// A WrapLuaCoroutine routine keeps the place that it got when it was started.
TEST_F(ScriptRoutines, GoOnInTheOrderInWhichTheyWait) {
    State->DoString("function each(name, wait) return function() while true do (wait or Yield)() note(name) end end end");
    EXPECT_EQ(After(2,
                    "a = StartCoroutine(each 'a') b = StartCoroutine(each 'b') native = worker:Start(WrapLuaCoroutine(each 'native')) "
                    "c = StartCoroutine(each 'c') till = StartCoroutine(each('till', function() Yield(function() return true end) end))"),
              "a1 b1 native1 c1 till1 native2 a2 b2 c2 till2");
    // After coroutine.resume has cut its wait short, `a` waits anew, behind the others. A coroutine that stops or starts another one keeps
    // no others from going on.
    EXPECT_EQ(After(2, "coroutine.resume(a) StartCoroutine(function() Yield() StopCoroutine(c) StartCoroutine(each 'new') end)"),
              "a0 native1 b1 c1 till1 a1 native2 b2 till2 a2 new2");
    // When the second of three coroutines deactivates the object whose component runs the waits, the third no longer goes on.
    EXPECT_EQ(
        After(3,
              "for _, thread in ipairs {a, b, c, till} do StopCoroutine(thread) end StopCoroutine(native) "
              "for i = 1, 3 do StartCoroutine(function() Yield() note(i) if i == 2 then worker.SceneObject:SetActive(false) end end) end"),
        "new1 11 21");
}

TEST_F(ScriptRoutines, AScriptCoroutineRunsAsANativeRoutine) {
    EXPECT_EQ(After(6,
                    "worker:Start(WrapLuaCoroutine(function() note('a') WaitForSeconds(0.05) note('b') "
                    "coroutine.yield() note('c') end))"),
              "a0 b3 c4");
    Logged.clear();
    After(2,
          "worker:Start(WrapLuaCoroutine(function() Yield() error('broken') end)) StartCoroutine(function() Yield() "
          "error('too') end)");
    ASSERT_EQ(Logged.size(), 2u);
    EXPECT_THAT(Logged[0].Text, testing::HasSubstr("broken"));
    EXPECT_THAT(Logged[1].Text, testing::HasSubstr("too"));
}

TEST_F(ScriptRoutines, WaitsThatAreOverOrRefusedLeaveNothingBehind) {
    // Yield returns at once for a native routine that has already ended, and for one that ends without waiting.
    EXPECT_EQ(After(6, "ended = worker:Start(worker:Work())"), "");
    EXPECT_EQ(After(2,
                    "StartCoroutine(function() Yield(ended) note('a') Yield(WrapLuaCoroutine(function() end)) note('b') "
                    "Yield() note('c') end)"),
              "a0 b0 c1");
    // A function that native code calls in the middle of a coroutine can't wait: its Yield fails, and doesn't resume the coroutine later.
    EXPECT_EQ(After(4,
                    "StartCoroutine(function() pcall(Test.Worker.Call, function() Yield() end) "
                    "WaitForSeconds(0.05) note('end') end)"),
              "end3");
    // A wait that a script has cut short doesn't wake the coroutine later.
    EXPECT_EQ(After(6,
                    "co = StartCoroutine(function() WaitForSeconds(0.05) note('cut') WaitForSeconds(0.05) note('end') end) "
                    "coroutine.resume(co)"),
              "cut0 end3");
    EXPECT_EQ(Run("return tostring(RoutineBridge.Wrap(function() return true end):Advance())"), "true");
    ASSERT_EQ(Logged.size(), 0u);
}

TEST_F(ScriptRoutines, ThoseThatBeginEachOtherWithoutEndFail) {
    for (const char* begin : {"StartCoroutine(f)", "coroutine.wrap(f)()", "coroutine.resume(coroutine.create(f))"})
        Run(std::string("local function f() ") + begin + " end f()");
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_THAT(Logged[0].Text, testing::HasSubstr("stack overflow"));
    EXPECT_EQ(After(2, "StartCoroutine(function() Yield() note('end') end)"), "end1");
}

TEST_F(ScriptRoutines, BeatsPassTheFramesTimes) {
    Clock::SetTimeScale(0.5f);
    MainLoop::RunFrame();
    After(1,
          "UpdateBeat:Add(function(...) update = {...} end) LateUpdateBeat:Add(function(...) late = select('#', ...) "
          "end)");
    EXPECT_EQ(Run("return update[1] * 2 == update[2] and update[2] > 0.016 and late == 0"), "True");
    // At half the speed, physics steps come half as often.
    After(24, "steps = 0 FixedUpdateBeat:Add(function(step) steps = steps + step end)");
    EXPECT_EQ(Run("return steps > 0.179 and steps < 0.221"), "True");
    // One listener's error keeps no other from running.
    Logged.clear();
    EXPECT_EQ(After(1,
                    "UpdateBeat:RemoveAll() UpdateBeat:Add(function() error('x') end) "
                    "UpdateBeat:Add(function(self) note(self.name) end, {name = 'self'})"),
              "self0");
    EXPECT_EQ(Logged.size(), 1u);
    // Listeners may add and remove others while the event is raised: it calls those that it had at the start, except removed ones.
    EXPECT_EQ(After(2,
                    "UpdateBeat:RemoveAll() local function last() note('last') end "
                    "local function first() note('first') frame = frame + 1 UpdateBeat:Remove(last) "
                    "UpdateBeat:Add(function() note('new') UpdateBeat:RemoveAll() end) end "
                    "UpdateBeat:Add(first) UpdateBeat:Add(last) UpdateBeat:Add(note, 'other')"),
              "first0 other1 first1 other2 new2");
    EXPECT_EQ(After(1,
                    "UpdateBeat:RemoveAll() local twice = UpdateBeat:CreateListener(note, 'listener') "
                    "UpdateBeat:AddListener(twice) UpdateBeat:AddListener(twice) UpdateBeat:RemoveListener(twice)"),
              "listener0");
    State->Close();
    MainLoop::RunFrame();
    EXPECT_EQ(Logged.size(), 1u);
}
