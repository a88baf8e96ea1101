/*
 * Checks requests and hands them to Runner, whose queues hold the waiting routines. Start links a
 * routine into its host's list, which StopAll empties; the Resume functions wake routines from the
 * queues.
 */
#include "engine/frame/Routines.h"

#include "engine/frame/Clock.h"
#include "engine/frame/RoutineRunner.h"
#include "engine/log/Log.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"

RoutineHandle Routines::Start(Behaviour* host, const Routine& routine) {
    if (!routine) {
        Log::Error("No routine was given to start");
        return {};
    }
    if (!host || !host->HasSceneObject()) {
        Log::Error("A routine can't start on a missing object");
        return {};
    }
    if (!host->GetSceneObject().IsActiveInHierarchy()) {
        Log::Error("A routine can't start on '" + host->Name() + "': it is not active");
        return {};
    }
    // One that was advanced by hand to a wait is New again, so it can still start here.
    if (routine.State()->m_Stage != RoutineState::Stage::New) {
        Log::Error("A routine can't start twice: make a new one for each run");
        return {};
    }
    Runner::Start(*routine.State(), *host, host->m_Routines);
    return RoutineHandle(routine.State());
}

void Routines::Stop(const RoutineHandle& routine) {
    if (routine)
        Runner::Stop(*routine.State());
}

void Routines::StopAll(Behaviour& host) { Runner::StopList(host.m_Routines); }

bool Routines::IsUnderWay(const RoutineState& routine) { return routine.m_Host; }

bool Routines::IsLatest(const RoutineState& routine) {
    return routine.m_Stage == RoutineState::Stage::Waiting && routine.m_Order == Runner::Started &&
           routine.m_WaitsSinceFrame == Clock::FrameCount();
}

void Routines::ResumeWaiting() {
    // A sleeper that now waits for the next frame joins the others, but IsWaitOver holds it back
    // until then.
    Runner::WakeSleepers();
    Runner::WakeOthers();
}

// Waits begun during this call go into a fresh queue, for the next step.
void Routines::ResumeAfterPhysicsStep() { Runner::WakeAll(Runner::Waiting.AfterPhysicsStep); }

void Routines::ResumeAtEndOfFrame() { Runner::WakeAll(Runner::Waiting.AtEndOfFrame); }
