#pragma once

#include "engine/frame/Routine.h"

class Behaviour;

// Runs all started routines, and delayed calls, which wait in the same way. Components start and stop both through
// Behaviour. When an object becomes inactive, the routines of its components stop, but delayed calls go on. Destroy stops
// both at once, although the object is only removed later in the frame.
class Routines {
public:
    // Runs the routine to its first wait. Logs an error and returns an empty handle if the host is null or its object is
    // missing or inactive, and if the routine is empty or was started before.
    static RoutineHandle Start(Behaviour* host, const Routine& routine);
    static void Stop(const RoutineHandle& routine);
    static void StopAll(Behaviour& host);
    static bool IsUnderWay(const RoutineState& routine);  // started, and neither ended nor stopped
    // Whether the routine began its wait in this frame and is the latest one that was started. A new routine with the
    // same wait would resume right after it, so this one can do that work as well.
    static bool IsLatest(const RoutineState& routine);

    // For the main loop. Routines whose seconds are over go on first, in the order in which they were due. Then those that
    // waited for the next frame or an operation follow, in the order in which they were started.
    static void ResumeWaiting();
    static void ResumeAfterPhysicsStep();
    static void ResumeAtEndOfFrame();

private:
    friend class Behaviour;
    friend class RoutineState;
    class DelayedCall;
    struct Runner;
};
