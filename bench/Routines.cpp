/*
 * Measures what waiting routines cost in a frame, for four kinds of waits. Each measurement starts
 * 10,000 endless routines on one host object, then repeats just the part of a frame that advances
 * the clock and resumes routines. The host is destroyed at the end, outside the timed loop.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Routines.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

constexpr int Count = 10'000;

class Host : public Behaviour {
    static const Class<Host> s_Class;
};

Routine WaitFor(Wait wait) {
    for (;;)
        co_await wait;
}

Routine WaitUntil() {
    for (;;)
        co_await Until([] { return true; });
}

template <class Make>
void ResumeAll(benchmark::State& state, Make make) {
    // With a fixed step, the game time that passes in a round doesn't depend on the speed of the
    // machine.
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    Host* host = SceneObject::Create("Host")->AddComponent<Host>();
    for (int i = 0; i < Count; ++i)
        host->StartRoutine(make());
    for (auto _ : state) {
        Clock::CountFrame();
        Clock::BeginFrame();
        Routines::ResumeWaiting();
    }
    DestroyNow(&host->GetSceneObject());
}

const Each s_NextFrame("A routine that waits for the next frame", 100, Count, [](benchmark::State& state) {
    ResumeAll(state, [] { return WaitFor(NextFrame()); });
});
// A frame takes 1/60 s, about 0.0167 s, so a wait of 0.01 s is over by the next frame.
const Each s_Seconds("A routine that waits for 0.01 s", 100, Count, [](benchmark::State& state) {
    ResumeAll(state, [] { return WaitFor(Seconds(0.01f)); });
});
const Each s_Until("A routine that waits for a condition, which holds", 100, Count,
                   [](benchmark::State& state) { ResumeAll(state, [] { return WaitUntil(); }); });
// The wait is so long that no round reaches its end, which leaves the cost of finding that out.
const Each s_NotYet("A routine that waits for a second, and is not due", 10, Count, [](benchmark::State& state) {
    ResumeAll(state, [] { return WaitFor(Seconds(1e9f)); });
});

}  // namespace

const Class<Host> Host::s_Class("BenchHost", [](Builder<Host>& c) { c.Base<Behaviour>(); });
