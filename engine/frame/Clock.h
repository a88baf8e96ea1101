#pragma once

// The engine's clocks, all in seconds; the calendar is WallClock. BeginFrame sets them once a frame (phase 2 of MainLoop), so
// that every read within a frame gives the same time. Only RealTime and SinceStart are read live, and PhysicsTime changes with
// each physics step.
class Clock {
public:
    static float Time() noexcept;               // game time: scaled, starts at 0, stands still at scale 0
    static float DeltaTime() noexcept;          // how far game time moved in this frame; never capped, 0 in the first one
    static float UnscaledTime() noexcept;       // what Time would be if the time scale were always 1
    static float UnscaledDeltaTime() noexcept;  // how far UnscaledTime moved in this frame
    static float RealTime();                    // since start, without the time in the background; goes on within a frame, too
    static float PhysicsTime() noexcept;        // game time at which the latest physics step began
    static float PhysicsStep() noexcept;        // how long a physics step is: 0.02

    // The same without rounding, for sums that must not drift.
    static double ExactTime();
    static double ExactUnscaledTime();
    static double ExactRealTime();

    // Seconds since start, read live, including all pauses, and the device's sleep during a pause. For time-outs of servers
    // and other programs, which go on meanwhile. Unlike the calendar, it is never set back.
    static double SinceStart();

    static float TimeScale() noexcept;
    static void SetTimeScale(float scale);   // 0 to 100; acts from the next frame
    static int FrameCount() noexcept;        // number of this frame, from 1 on

    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);  // 0 or less: as fast as the display wants

    // Every frame counts as exactly this long, however long it takes. The next one begins at once, unless the game is connected
    // to a server that can't follow this clock (see PeerClock.h). 0: real time.
    static void SetFixedFrameTime(double seconds);
    static double FixedFrameTime();

    // For the main loop. CountFrame changes the frame's number, at its very start; BeginFrame changes the times.
    static void CountFrame();
    static void WaitForFrame();              // until the last frame has lasted as long as it should
    static double NextRealTime();            // what RealTime will be after BeginFrame, when frames have a fixed time
    static void BeginFrame();
    static bool BeginPhysicsStep();          // false when no step is due any more
    static void BeginPause();
    static void EndPause();                  // only SinceStart and the calendar count it
    static void AddPause(double seconds);    // counts a pause that took no real time: see App::PauseFor
};
