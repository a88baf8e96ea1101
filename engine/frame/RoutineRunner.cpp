#include "engine/frame/RoutineRunner.h"

#include "engine/frame/Clock.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Lifecycle.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <stdexcept>
#include <utility>

void Routines::Runner::Start(RoutineState& routine, Behaviour& host, RoutineState*& hostsList) {
    Begin(routine, host, hostsList);
    Run(&routine);
    // On a component that is about to be destroyed, a routine runs to its first wait and no further.
    if (Lifecycle::AwaitsRemoval(host))
        Stop(routine);
}

void Routines::Runner::Begin(RoutineState& routine, Behaviour& host, RoutineState*& hostsList) {
    routine.m_Self = routine.shared_from_this();
    routine.m_Order = ++Started;
    routine.m_Host = &host;
    routine.m_Link = &hostsList;
    routine.m_Next = hostsList;
    if (hostsList)
        hostsList->m_Link = &routine.m_Next;
    hostsList = &routine;
}

// Runs the routine until it waits. When it ends, the routines that waited for its end go on at once, and when one of
// these ends, too, so do those that waited for that one.
void Routines::Runner::Run(RoutineState* routine) {
    std::vector<std::shared_ptr<RoutineState>> ended;  // used as a stack: recursion could overflow the call stack
    while (routine || !ended.empty()) {
        if (!routine) {
            routine = TakeWaiter(*ended.back());
            if (!routine)
                ended.pop_back();
            continue;
        }
        Behaviour& host = *routine->m_Host;  // Step may stop the routine, which clears m_Host
        routine->m_Stage = Stage::Running;
        bool goesOn = false;
        try {
            goesOn = routine->Step();
        } catch (const std::exception&) {
            Lifecycle::ReportError(host, "routine");
            Stop(*routine);
        }
        if (routine->m_Stage == Stage::Stopped) {
            // It was stopped while it ran. Routines that wait for it never go on.
            const std::shared_ptr<RoutineState> last = std::move(routine->m_Self);
            last->Release();
            routine = nullptr;
        } else if (goesOn) {
            routine = BeginWait(*routine);
        } else {
            const std::shared_ptr<RoutineState> last = std::move(routine->m_Self);
            End(*std::exchange(routine, nullptr));
            if (last->m_FirstWaiter)
                ended.push_back(last);
        }
    }
}

bool Routines::Runner::AdvanceByHand(RoutineState& routine) {
    if (routine.m_Stage == Stage::Ended || routine.m_Stage == Stage::Stopped)
        return false;
    if (routine.m_Stage != Stage::New)
        throw std::logic_error("A routine that is under way goes on by itself");
    const std::shared_ptr<RoutineState> keep = routine.shared_from_this();
    routine.m_Stage = Stage::Running;
    bool goesOn = false;
    try {
        goesOn = routine.Step();
    } catch (const std::exception&) {
        routine.m_Stage = Stage::Stopped;
        routine.Release();
        throw;
    }
    if (goesOn) {
        routine.m_Stage = Stage::New;
        return true;
    }
    End(routine);
    while (RoutineState* const waiter = TakeWaiter(routine))
        Run(waiter);
    return false;
}

// Adds the routine to the queue that fits its wait, and returns null. If it waits for another routine, returns the one that
// has to run at once: the other if that is new, this one if the other has ended already; else null.
RoutineState* Routines::Runner::BeginWait(RoutineState& routine) {
    routine.m_Stage = Stage::Waiting;
    routine.m_WaitsSinceFrame = Clock::FrameCount();
    switch (routine.m_Wait.What) {
    case Wait::Kind::Seconds:
        // NaN waits for ever: in the list, it would break the sorting.
        Waiting.Sleepers.push_back(
            {Clock::ExactTime(), std::isnan(routine.m_Wait.Amount) ? HUGE_VALF : routine.m_Wait.Amount, Clock::FrameCount(), &routine});
        return nullptr;
    case Wait::Kind::NextFrame:
    case Wait::Kind::Operation: Waiting.Others.push_back(&routine); return nullptr;
    case Wait::Kind::EndOfFrame: Waiting.AtEndOfFrame.push_back(&routine); return nullptr;
    case Wait::Kind::PhysicsStep: Waiting.AfterPhysicsStep.push_back(&routine); return nullptr;
    case Wait::Kind::Routine: return WaitForOther(routine, *routine.m_Wait.Other);
    }
    return nullptr;
}

RoutineState* Routines::Runner::WaitForOther(RoutineState& routine, RoutineState& other) {
    if (other.m_Stage == Stage::Ended)
        return &routine;
    RoutineState** last = &other.m_FirstWaiter;
    while (*last)
        last = &(*last)->m_NextWaiter;
    *last = &routine;
    if (other.m_Stage != Stage::New)
        return nullptr;
    other.m_Outer = &routine;
    Begin(other, *routine.m_Host, routine.m_Host->m_Routines);
    return &other;
}

void Routines::Runner::End(RoutineState& routine) {
    LeaveHost(routine);
    routine.m_Stage = Stage::Ended;
    routine.m_Wait = {};
    routine.Release();
}

// Removes and returns the first routine that waits for this one's end; null when there is none left.
RoutineState* Routines::Runner::TakeWaiter(RoutineState& ended) {
    RoutineState* const waiter = ended.m_FirstWaiter;
    if (waiter)
        ended.m_FirstWaiter = std::exchange(waiter->m_NextWaiter, nullptr);
    return waiter;
}

void Routines::Runner::Stop(RoutineState& routine) {
    for (std::shared_ptr<RoutineState> next = StopOne(routine); next;)
        next = StopOne(*next);
}

// Returns the routine that this one had started by waiting for it, which has to stop, too; else null.
std::shared_ptr<RoutineState> Routines::Runner::StopOne(RoutineState& routine) {
    if (!routine.m_Self || routine.m_Stage == Stage::Stopped)
        return nullptr;
    const bool isRunning = routine.m_Stage == Stage::Running;
    routine.m_Stage = Stage::Stopped;
    LeaveHost(routine);
    if (isRunning)
        return nullptr;  // Run releases the routine when Step returns.

    const Wait wait = std::exchange(routine.m_Wait, {});
    if (wait.What != Wait::Kind::Routine) {
        StoppedSleepers += wait.What == Wait::Kind::Seconds;
        routine.Release();
        return nullptr;
    }
    const std::shared_ptr<RoutineState> last = std::move(routine.m_Self);
    RoutineState** link = &wait.Other->m_FirstWaiter;
    while (*link && *link != &routine)
        link = &(*link)->m_NextWaiter;
    if (*link)
        *link = std::exchange(routine.m_NextWaiter, nullptr);
    routine.Release();
    return wait.Other->m_Outer == &routine ? wait.Other : nullptr;
}

void Routines::Runner::StopList(RoutineState*& hostsList) {
    while (hostsList)
        Stop(*hostsList);
}

void Routines::Runner::LeaveHost(RoutineState& routine) {
    if (!routine.m_Link)
        return;
    *routine.m_Link = routine.m_Next;
    if (routine.m_Next)
        routine.m_Next->m_Link = routine.m_Link;
    routine.m_Link = nullptr;
    routine.m_Next = nullptr;
    routine.m_Host = nullptr;
}

std::vector<RoutineState*> Routines::Runner::TakeInOrder(std::vector<RoutineState*>& queue) {
    const auto byOrder = [](const RoutineState* a, const RoutineState* b) { return a->m_Order < b->m_Order; };
    std::vector<RoutineState*> taken = std::exchange(queue, {});
    if (!std::is_sorted(taken.begin(), taken.end(), byOrder))
        std::sort(taken.begin(), taken.end(), byOrder);
    return taken;
}

void Routines::Runner::WakeAll(std::vector<RoutineState*>& queue) {
    for (RoutineState* routine : TakeInOrder(queue))
        Wake(*routine);
}

void Routines::Runner::Wake(RoutineState& routine) {
    if (routine.m_Stage == Stage::Stopped)
        routine.m_Self.reset();
    else
        Run(&routine);
}

void Routines::Runner::WakeSleepers() {
    const double now = Clock::ExactTime();
    const int frame = Clock::FrameCount();
    // Stopped routines leave the list when their time is over, or all at once when they are more than half of it.
    const bool clearStopped = StoppedSleepers * 2 > Waiting.Sleepers.size();
    std::vector<Sleeper> due;
    std::erase_if(Waiting.Sleepers, [&](const Sleeper& sleeper) {
        // The difference is rounded, not the two times: 0.05 s are three frames of 1/60 s at any time of the game.
        const bool isDue = now > sleeper.Since && static_cast<float>(now - sleeper.Since) >= sleeper.Seconds && frame != sleeper.SinceFrame;
        if (isDue || (clearStopped && sleeper.Routine->m_Stage == Stage::Stopped)) {
            due.push_back(sleeper);
            return true;
        }
        return false;
    });
    const auto byDueTime = [](const Sleeper& a, const Sleeper& b) {
        const double dueA = a.Since + a.Seconds, dueB = b.Since + b.Seconds;
        return dueA != dueB ? dueA < dueB : a.Routine->m_Order < b.Routine->m_Order;
    };
    if (!std::is_sorted(due.begin(), due.end(), byDueTime))
        std::sort(due.begin(), due.end(), byDueTime);
    for (const Sleeper& sleeper : due) {
        StoppedSleepers -= sleeper.Routine->m_Stage == Stage::Stopped;
        Wake(*sleeper.Routine);
    }
}

void Routines::Runner::WakeOthers() {
    for (RoutineState* routine : TakeInOrder(Waiting.Others)) {
        if (routine->m_Stage == Stage::Stopped || IsWaitOver(*routine))
            Wake(*routine);
        else
            Waiting.Others.push_back(routine);
    }
}

// Never true in the frame in which the wait began. Asks an operation whether it is done; if that throws, stops the routine.
bool Routines::Runner::IsWaitOver(RoutineState& routine) {
    if (routine.m_WaitsSinceFrame == Clock::FrameCount())
        return false;
    if (routine.m_Wait.What != Wait::Kind::Operation)
        return true;
    // IsDone may stop the routine, which clears m_Wait and m_Host.
    const std::shared_ptr<Operation> operation = routine.m_Wait.Work;
    const Behaviour& host = *routine.m_Host;
    try {
        return operation->IsDone();
    } catch (const std::exception&) {
        Lifecycle::ReportError(host, "routine");
        Stop(routine);
        return true;
    }
}
