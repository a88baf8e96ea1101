#pragma once

#include "engine/frame/Routines.h"

#include <cstdint>
#include <memory>
#include <vector>

class Behaviour;

// The scheduler behind Routines. Start adds a routine to its host's list and runs it. Run resumes a routine until it
// waits. If it waits for another routine that is new, Run starts that one; when a routine ends, Run goes on with those
// that waited for it. The main loop wakes routines whose wait is over.
struct Routines::Runner {
    using Stage = RoutineState::Stage;

    static void Start(RoutineState& routine, Behaviour& host, RoutineState*& hostsList);
    static void Stop(RoutineState& routine);
    static bool AdvanceByHand(RoutineState& routine);
    static void StopList(RoutineState*& hostsList);
    static RoutineState* Next(const RoutineState& routine) { return routine.m_Next; }  // in its host's list

    static void WakeAll(std::vector<RoutineState*>& queue);
    static void WakeSleepers();
    static void WakeOthers();

    // A routine that waits for some seconds. Its times are here and not in RoutineState, so that the search for routines
    // that are due reads only this list, and not the memory of each routine.
    struct Sleeper {
        double Since;
        float Seconds;
        int SinceFrame;
        RoutineState* Routine;
    };

    // A routine in one of these queues stays in memory until its turn (by m_Self), even if it is stopped before.
    struct Queues {
        std::vector<Sleeper> Sleepers;
        std::vector<RoutineState*> Others;  // wait for the next frame or an operation
        std::vector<RoutineState*> AtEndOfFrame;
        std::vector<RoutineState*> AfterPhysicsStep;
    };
    static inline Queues& Waiting = *new Queues;  // never destroyed, nor are the routines that are still in it
    static inline std::size_t StoppedSleepers = 0;
    static inline std::uint64_t Started = 0;

private:
    static void Begin(RoutineState& routine, Behaviour& host, RoutineState*& hostsList);
    static void Run(RoutineState* routine);
    static RoutineState* BeginWait(RoutineState& routine);
    static RoutineState* WaitForOther(RoutineState& routine, RoutineState& other);
    static void End(RoutineState& routine);
    static RoutineState* TakeWaiter(RoutineState& ended);
    static std::shared_ptr<RoutineState> StopOne(RoutineState& routine);
    static void LeaveHost(RoutineState& routine);

    static std::vector<RoutineState*> TakeInOrder(std::vector<RoutineState*>& queue);
    static void Wake(RoutineState& routine);
    static bool IsWaitOver(RoutineState& routine);
};
