#include "bench/Measure.h"
#include "client/anim/TimerMgr.h"

#include <functional>
#include <vector>

namespace {

constexpr int Count = 10'000;
constexpr float FrameTime = 1.0f / 60;

// Half of the timers wait for their trigger time. The other half have made their first step, and wait for the next one.
void Running(benchmark::State& state) {
    TimerMgr timers;
    int calls = 0;
    for (int i = 0; i < Count / 2; ++i) {
        timers.Wait(1e9f, {nullptr, [&] { ++calls; }});
        timers.Wait(0, -1, 1e9f, {nullptr, [&] { ++calls; }});
    }
    for (auto _ : state)
        timers.OnUpdate(FrameTime);
    benchmark::DoNotOptimize(calls);
}

// The plainest timers that could do the same: floats to add and compare, and a function.
struct PlainTimer {
    float TriggerElapsed = 0, TriggerTime = 0;
    float HoldElapsed = 0, HoldTime = -1;
    float StepElapsed = 0, StepTime = 1e9f;
    std::function<void()> Callback;

    void Update() {
        if (TriggerElapsed >= TriggerTime) {
            if (HoldTime >= 0 && (HoldElapsed += FrameTime) >= HoldTime)
                TriggerTime = 1e9f;
            if (StepElapsed >= StepTime) {
                StepElapsed -= StepTime;
                Callback();
            }
            StepElapsed += FrameTime;
        }
        TriggerElapsed += FrameTime;
    }
};

void Plain(benchmark::State& state) {
    std::vector<PlainTimer> timers(Count);
    int calls = 0;
    for (int i = 0; i < Count; ++i) {
        timers[i].TriggerTime = i % 2 ? 0 : 1e9f;
        timers[i].Callback = [&] { ++calls; };
    }
    for (auto _ : state)
        for (PlainTimer& timer : timers)
            timer.Update();
    benchmark::DoNotOptimize(calls);
}

const Ratio s_Timers("10,000 running timers, to a bare loop over their floats", 3, Running, Plain);

}  // namespace
