#pragma once

#include <cstdint>

// All clocks of the engine. Fixed in phase 2 of a frame, so that every read within a frame gives the same time; only
// RealTime is read live. Kept in double, given out as 32-bit floats.
class Clock {
public:
    static float Time();                 // game time: scaled, starts at 0, stands still at scale 0
    static float DeltaTime();            // how far game time moved in this frame; never capped
    static float UnscaledTime();
    static float UnscaledDeltaTime();
    static float RealTime();             // since start, read live
    static float PhysicsTime();          // game time at which the latest physics step began
    static float PhysicsStep();          // its length, 0.02

    // The same without rounding, for sums that must not drift.
    static double ExactTime();
    static double ExactUnscaledTime();
    static double ExactRealTime();

    static float TimeScale();
    static void SetTimeScale(float scale);  // acts from the next frame
    static int FrameCount();

    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);  // 0 or less: as fast as the display wants

    // Every frame lasts exactly this long on every clock, and none waits. 0: real time.
    static void SetFixedFrameTime(double seconds);
    static double FixedFrameTime();

    // The main loop's part.
    static void BeginFrame();
    static void BeginPhysicsStep(double gameTime);
    static void LeaveOutPause(double seconds);
};
