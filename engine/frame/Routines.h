#pragma once

#include "engine/frame/Routine.h"

class Behaviour;

// Runs all started routines, and delayed calls, which wait in the same way. Components start and stop both through
// Behaviour. Whatever switches an object off calls StopAllRoutines on its components; Destroy calls CancelCalls too, there
// and then and not only at the removal.
class Routines {
public:
    // On a missing or inactive host nothing starts, with an error line.
    static RoutineHandle Start(Behaviour* host, const Routine& routine);
    static void Stop(const RoutineHandle& routine);
    static void StopAll(Behaviour& host);
    static bool IsUnderWay(const RoutineState& routine);  // neither ended nor stopped
    // Whether the routine began its wait in this frame and is the latest one that was started. A new routine with the
    // same wait would resume right after it, so this one can do that work as well.
    static bool IsLatest(const RoutineState& routine);

    // The main loop's part. Those that waited for seconds go on by due time, then all others in the order of starting.
    static void ResumeWaiting();
    static void ResumeAfterPhysicsStep();
    static void ResumeAtEndOfFrame();

private:
    friend class Behaviour;
    friend class RoutineState;
    class DelayedCall;
    struct Runner;
};
