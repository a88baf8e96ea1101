#include "engine/frame/Clock.h"

#include "engine/device/Screen.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <thread>

namespace {

using SystemClock = std::chrono::steady_clock;

constexpr double PhysicsStepSeconds = 0.02;
constexpr float HighestTimeScale = 100;  // a higher one asks for more physics steps than a frame can compute

struct {
    int Frame = 0;
    double Time = 0, Delta = 0;
    double UnscaledTime = 0, UnscaledDelta = 0;
    float Scale = 1;
    long long PhysicsSteps = 0;
    double PhysicsOwed = 0;  // game time that no step has covered yet

    // Real time is `RealBase`, and what has passed since `RealSince` unless frames have a fixed time.
    double RealBase = 0;
    SystemClock::time_point RealSince = SystemClock::now();
    double RealTimeOfFrame = 0;
    double PausedAt = 0, PausedAtOfDevice = 0;
    double LeftOut = 0;  // all pauses so far
    bool HasBegun = false;  // the first frame has its times

    double FixedFrameTime = 0;
    int TargetFrameRate = 0;
    SystemClock::time_point LastFrame = SystemClock::now();
} s;

double SecondsSince(SystemClock::time_point moment) { return std::chrono::duration<double>(SystemClock::now() - moment).count(); }

// Unlike the steady clock, CLOCK_BOOTTIME includes the device's sleep; unlike the calendar, it can't be set back.
double DeviceSeconds() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

double FrameSeconds() {
    if (s.FixedFrameTime > 0)
        return s.FixedFrameTime;
    return 1.0 / std::max(1, s.TargetFrameRate > 0 ? s.TargetFrameRate : Screen::RefreshRate());
}

}  // namespace

float Clock::Time() noexcept { return static_cast<float>(s.Time); }
float Clock::DeltaTime() noexcept { return static_cast<float>(s.Delta); }
float Clock::UnscaledTime() noexcept { return static_cast<float>(s.UnscaledTime); }
float Clock::UnscaledDeltaTime() noexcept { return static_cast<float>(s.UnscaledDelta); }
float Clock::RealTime() { return static_cast<float>(ExactRealTime()); }
float Clock::PhysicsTime() noexcept { return static_cast<float>((s.PhysicsSteps ? s.PhysicsSteps - 1 : 0) * PhysicsStepSeconds); }
float Clock::PhysicsStep() noexcept { return static_cast<float>(PhysicsStepSeconds); }

double Clock::ExactTime() { return s.Time; }
double Clock::ExactUnscaledTime() { return s.UnscaledTime; }
double Clock::ExactRealTime() { return s.FixedFrameTime > 0 ? s.RealBase : s.RealBase + SecondsSince(s.RealSince); }
double Clock::SinceStart() { return ExactRealTime() + s.LeftOut; }

float Clock::TimeScale() noexcept { return s.Scale; }
void Clock::SetTimeScale(float scale) {
    if (std::isfinite(scale))  // NaN would stay in all sums of time
        s.Scale = std::clamp(scale, 0.0f, HighestTimeScale);
}
int Clock::FrameCount() noexcept { return s.Frame; }

int Clock::TargetFrameRate() { return s.TargetFrameRate; }
void Clock::SetTargetFrameRate(int framesPerSecond) { s.TargetFrameRate = framesPerSecond; }

double Clock::FixedFrameTime() { return s.FixedFrameTime; }
void Clock::SetFixedFrameTime(double seconds) {
    // Starts at 0 before the first frame, as start-up takes a different time in each run. Later, time just goes on.
    s.RealBase = s.HasBegun ? ExactRealTime() : 0;
    s.RealSince = SystemClock::now();
    s.FixedFrameTime = seconds;
}

void Clock::CountFrame() { ++s.Frame; }

void Clock::WaitForFrame() {
    const auto due = s.LastFrame + std::chrono::duration_cast<SystemClock::duration>(std::chrono::duration<double>(FrameSeconds()));
    std::this_thread::sleep_until(due);
    // After a delay of less than one frame, the next frame comes earlier to make up for it; after a longer one it doesn't.
    const auto now = SystemClock::now();
    s.LastFrame = now - due < due - s.LastFrame ? due : now;
}

double Clock::NextRealTime() { return s.HasBegun ? s.RealBase + s.FixedFrameTime : s.RealBase; }

void Clock::BeginFrame() {
    if (s.FixedFrameTime > 0) {
        s.RealBase = NextRealTime();
        s.LastFrame = SystemClock::now();
    }
    const double now = ExactRealTime();
    if (s.HasBegun) {
        s.UnscaledDelta = s.FixedFrameTime > 0 ? s.FixedFrameTime : now - s.RealTimeOfFrame;
        s.Delta = s.UnscaledDelta * s.Scale;
        s.UnscaledTime += s.UnscaledDelta;
        s.Time += s.Delta;
        s.PhysicsOwed += s.Delta;
    }
    s.RealTimeOfFrame = now;
    s.HasBegun = true;
}

bool Clock::BeginPhysicsStep() {
    // Compared as floats, like all waits: else rounding errors skip a step now and then when frames last exactly one step.
    if (static_cast<float>(s.PhysicsOwed) < static_cast<float>(PhysicsStepSeconds))
        return false;
    s.PhysicsOwed -= PhysicsStepSeconds;
    ++s.PhysicsSteps;
    return true;
}

void Clock::BeginPause() {
    s.PausedAt = ExactRealTime();
    s.PausedAtOfDevice = DeviceSeconds();
}

void Clock::EndPause() {
    const double awake = ExactRealTime() - s.PausedAt;
    s.RealBase -= awake;
    AddPause(s.FixedFrameTime > 0 ? awake : std::max(awake, DeviceSeconds() - s.PausedAtOfDevice));
}

void Clock::AddPause(double seconds) { s.LeftOut += seconds; }
