#pragma once

#include "engine/frame/Routines.h"

#include <cstdint>
#include <memory>
#include <vector>

class Behaviour;

// The inside of Routines. The road of a routine: Start enters it in its host's list; Run advances it until it has to
// wait, follows it into routines that it waits for and back out of those that end; the main loop wakes it when its wait
// is over.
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

    // Kept in a list of their own and not in the routines: looking who is due touches no routine that is not.
    struct Sleeper {
        double Since;
        float Seconds;
        int SinceFrame;
        RoutineState* Routine;
    };

    // Whatever stands in one of these keeps itself in memory until its turn, also when it was stopped meanwhile.
    struct Queues {
        std::vector<Sleeper> Sleepers;
        std::vector<RoutineState*> Others;  // for the next frame, or an operation
        std::vector<RoutineState*> AtEndOfFrame;
        std::vector<RoutineState*> AfterPhysicsStep;
    };
    static inline Queues& Waiting = *new Queues;  // lasts as long as the program: so does what still stands there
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
