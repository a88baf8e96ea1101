#include "engine/frame/Routines.h"

#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Bind.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

// The road of a routine: Start begins it and runs it; Run advances it until it has to wait, follows it into routines
// that it waits for and back out of those that end; the main loop wakes it when its wait is over.
struct Routines::Runner {
    using Stage = RoutineState::Stage;

    // Kept in a list of their own and not in the routines: looking who is due touches no routine that is not.
    struct Sleeper {
        double Since;
        float Seconds;
        int SinceFrame;
        RoutineState* Routine;
    };

    static void Begin(RoutineState& routine, Behaviour& host, RoutineState*& hostsList);
    static void Run(RoutineState* routine);
    static RoutineState* BeginWait(RoutineState& routine);
    static RoutineState* WaitForOther(RoutineState& routine, RoutineState& other);
    static RoutineState* End(RoutineState& routine);
    static void Stop(RoutineState& routine);
    static void StopList(RoutineState*& hostsList);
    static void LeaveHost(RoutineState& routine);

    static std::vector<RoutineState*> TakeInOrder(std::vector<RoutineState*>& queue);
    static void Wake(RoutineState& routine);
    static void WakeSleepers();
    static void WakeOthers();
    static bool IsWaitOver(RoutineState& routine);

    // Whatever stands in one of these keeps itself in memory until its turn, also when it was stopped meanwhile.
    static std::vector<Sleeper> s_Sleepers;
    static std::vector<RoutineState*> s_NextFrame;  // and those that wait for an operation
    static std::vector<RoutineState*> s_EndOfFrame;
    static std::vector<RoutineState*> s_PhysicsStep;
    static std::size_t s_StoppedSleepers;
    static std::uint64_t s_Started;
};

std::vector<Routines::Runner::Sleeper> Routines::Runner::s_Sleepers;
std::vector<RoutineState*> Routines::Runner::s_NextFrame;
std::vector<RoutineState*> Routines::Runner::s_EndOfFrame;
std::vector<RoutineState*> Routines::Runner::s_PhysicsStep;
std::size_t Routines::Runner::s_StoppedSleepers = 0;
std::uint64_t Routines::Runner::s_Started = 0;

RoutineHandle Routines::Start(Behaviour* host, const Routine& routine) {
    if (!routine) {
        Log::Error("No routine was given to start");
        return {};
    }
    if (!host || !host->HasSceneObject() || !host->GetSceneObject().IsActiveInHierarchy()) {
        Log::Error("A routine can't start on " + (host && host->HasSceneObject() ? "'" + host->Name() + "': it is not active"
                                                                                 : std::string("a missing object")));
        return {};
    }
    if (routine.State()->m_Stage != RoutineState::Stage::New) {
        Log::Error("A routine can't start twice: make a new one for each run");
        return {};
    }
    Runner::Begin(*routine.State(), *host, host->m_Routines);
    Runner::Run(routine.State().get());
    return RoutineHandle(routine.State());
}

void Routines::Stop(const RoutineHandle& routine) {
    if (routine)
        Runner::Stop(*routine.State());
}

void Routines::StopAll(Behaviour& host) {
    Runner::StopList(host.m_Routines);
}

void Routines::ResumeWaiting() {
    Runner::WakeSleepers();
    Runner::WakeOthers();
}

void Routines::ResumeAfterPhysicsStep() {
    for (RoutineState* routine : Runner::TakeInOrder(Runner::s_PhysicsStep))
        Runner::Wake(*routine);
}

void Routines::ResumeAtEndOfFrame() {
    for (RoutineState* routine : Runner::TakeInOrder(Runner::s_EndOfFrame))
        Runner::Wake(*routine);
}

void Routines::Runner::Begin(RoutineState& routine, Behaviour& host, RoutineState*& hostsList) {
    routine.m_Self = routine.shared_from_this();
    routine.m_Order = ++s_Started;
    routine.m_Host = &host;
    routine.m_Link = &hostsList;
    routine.m_Next = hostsList;
    if (hostsList)
        hostsList->m_Link = &routine.m_Next;
    hostsList = &routine;
}

void Routines::Runner::Run(RoutineState* routine) {
    while (routine) {
        Behaviour& host = *routine->m_Host;  // its stage may make it leave
        routine->m_Stage = Stage::Running;
        bool goesOn = false;
        try {
            goesOn = routine->Advance();
        } catch (const std::exception&) {
            Lifecycle::ReportError(host, "routine");
            Stop(*routine);
        }
        if (routine->m_Stage == Stage::Stopped) {
            // Its present stage was the last one. Nobody who waits for it ever goes on.
            const std::shared_ptr<RoutineState> last = std::move(routine->m_Self);
            last->Release();
            return;
        }
        routine = goesOn ? BeginWait(*routine) : End(*routine);
    }
}

// Puts it where its wait will be over. Gives the routine that runs now instead, if there is one.
RoutineState* Routines::Runner::BeginWait(RoutineState& routine) {
    routine.m_Stage = Stage::Waiting;
    routine.m_WaitsSinceFrame = Clock::FrameCount();
    switch (routine.m_Wait.What) {
        case Wait::Kind::Seconds:
            s_Sleepers.push_back({Clock::ExactTime(), routine.m_Wait.Amount, Clock::FrameCount(), &routine});
            return nullptr;
        case Wait::Kind::NextFrame:
        case Wait::Kind::Operation:
            s_NextFrame.push_back(&routine);
            return nullptr;
        case Wait::Kind::EndOfFrame:
            s_EndOfFrame.push_back(&routine);
            return nullptr;
        case Wait::Kind::PhysicsStep:
            s_PhysicsStep.push_back(&routine);
            return nullptr;
        case Wait::Kind::Routine:
            return WaitForOther(routine, *routine.m_Wait.Other);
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

// Those that waited for it go on, the last one as the result.
RoutineState* Routines::Runner::End(RoutineState& routine) {
    const std::shared_ptr<RoutineState> last = std::move(routine.m_Self);
    LeaveHost(routine);
    routine.m_Stage = Stage::Ended;
    routine.m_Wait = {};
    routine.Release();
    while (RoutineState* waiter = routine.m_FirstWaiter) {
        routine.m_FirstWaiter = std::exchange(waiter->m_NextWaiter, nullptr);
        if (!routine.m_FirstWaiter)
            return waiter;
        Run(waiter);
    }
    return nullptr;
}

void Routines::Runner::Stop(RoutineState& routine) {
    if (!routine.m_Self || routine.m_Stage == Stage::Stopped)
        return;
    const bool isRunning = routine.m_Stage == Stage::Running;
    routine.m_Stage = Stage::Stopped;
    LeaveHost(routine);
    if (isRunning)
        return;  // Run does the rest when the stage is over.

    const Wait wait = std::move(routine.m_Wait);
    std::shared_ptr<RoutineState> last;
    if (wait.What == Wait::Kind::Routine) {
        RoutineState** link = &wait.Other->m_FirstWaiter;
        while (*link && *link != &routine)
            link = &(*link)->m_NextWaiter;
        if (*link)
            *link = std::exchange(routine.m_NextWaiter, nullptr);
        last = std::move(routine.m_Self);
        if (wait.Other->m_Outer == &routine)
            Stop(*wait.Other);
    } else if (wait.What == Wait::Kind::Seconds) {
        ++s_StoppedSleepers;
    }
    routine.Release();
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

void Routines::Runner::Wake(RoutineState& routine) {
    if (routine.m_Stage == Stage::Stopped)
        routine.m_Self.reset();
    else
        Run(&routine);
}

void Routines::Runner::WakeSleepers() {
    const double now = Clock::ExactTime();
    const int frame = Clock::FrameCount();
    // Stopped ones go when they are due, or when they are most of the list.
    const bool clearStopped = s_StoppedSleepers * 2 > s_Sleepers.size();
    std::vector<Sleeper> due;
    std::erase_if(s_Sleepers, [&](const Sleeper& sleeper) {
        // The difference is rounded, not the two times: 0.05 s are three frames of 1/60 s at any time of the game.
        const bool isDue = now > sleeper.Since && static_cast<float>(now - sleeper.Since) >= sleeper.Seconds &&
                           frame != sleeper.SinceFrame;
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
        s_StoppedSleepers -= sleeper.Routine->m_Stage == Stage::Stopped;
        Wake(*sleeper.Routine);
    }
}

void Routines::Runner::WakeOthers() {
    for (RoutineState* routine : TakeInOrder(s_NextFrame)) {
        if (routine->m_Stage == Stage::Stopped || IsWaitOver(*routine))
            Wake(*routine);
        else
            s_NextFrame.push_back(routine);
    }
}

// Asked once a frame, and never in the frame in which the wait began. A condition that fails ends its routine.
bool Routines::Runner::IsWaitOver(RoutineState& routine) {
    if (routine.m_WaitsSinceFrame == Clock::FrameCount())
        return false;
    if (routine.m_Wait.What != Wait::Kind::Operation)
        return true;
    try {
        return routine.m_Wait.Work->IsDone();
    } catch (const std::exception&) {
        Lifecycle::ReportError(*routine.m_Host, "routine");
        Stop(routine);
        return true;
    }
}

// A function that is called later, or again and again: it waits like a routine, but only ends with its component.
class Routines::DelayedCall final : public RoutineState {
public:
    DelayedCall(std::string name, float firstDelaySeconds, float everySeconds, bool repeats, std::function<void()> function)
        : Name(std::move(name)), m_Function(std::move(function)), m_Every(everySeconds), m_Repeats(repeats) {
        m_Wait = Seconds(firstDelaySeconds);
    }

    bool Advance() override {
        if (!std::exchange(m_HasWaited, true))
            return true;
        try {
            m_Function();
        } catch (const std::exception& error) {
            Log::Exception(error.what());
        }
        m_Wait = Seconds(m_Every);
        return m_Repeats;
    }

    static void Start(Behaviour& host, std::shared_ptr<DelayedCall> call) {
        Runner::Begin(*call, host, host.m_Calls);
        Runner::Run(call.get());
    }

    static DelayedCall* Find(const Behaviour& host, std::string_view name) {
        for (RoutineState* call = host.m_Calls; call; call = call->m_Next)
            if (static_cast<DelayedCall*>(call)->Name == name)
                return static_cast<DelayedCall*>(call);
        return nullptr;
    }

    const std::string Name;

private:
    void Release() override { m_Function = nullptr; }

    std::function<void()> m_Function;
    float m_Every;
    bool m_Repeats;
    bool m_HasWaited = false;
};

RoutineHandle Behaviour::StartRoutine(const Routine& routine) {
    return Routines::Start(this, routine);
}

void Behaviour::StopRoutine(const RoutineHandle& routine) {
    Routines::Stop(routine);
}

void Behaviour::StopAllRoutines() {
    Routines::StopAll(*this);
}

void Behaviour::CallLater(std::string name, float delaySeconds, std::function<void()> function) {
    using Call = Routines::DelayedCall;
    Call::Start(*this, std::make_shared<Call>(std::move(name), delaySeconds, 0.0f, false, std::move(function)));
}

void Behaviour::CallRepeatedly(std::string name, float firstDelaySeconds, float everySeconds,
                               std::function<void()> function) {
    using Call = Routines::DelayedCall;
    Call::Start(*this,
                std::make_shared<Call>(std::move(name), firstDelaySeconds, everySeconds, true, std::move(function)));
}

// Its registered method of this name.
static std::function<void()> MethodOf(Behaviour& host, std::string_view name) {
    return [&host, name = std::string(name)] {
        if (!Bind::CallByName(host, name, std::any()))
            throw std::logic_error(host.GetClass().Name + " has registered no method " + name);
    };
}

void Behaviour::CallLater(std::string_view method, float delaySeconds) {
    CallLater(std::string(method), delaySeconds, MethodOf(*this, method));
}

void Behaviour::CallRepeatedly(std::string_view method, float firstDelaySeconds, float everySeconds) {
    CallRepeatedly(std::string(method), firstDelaySeconds, everySeconds, MethodOf(*this, method));
}

void Behaviour::CancelCalls(std::string_view name) {
    while (Routines::DelayedCall* call = Routines::DelayedCall::Find(*this, name))
        Routines::Runner::Stop(*call);
}

void Behaviour::CancelCalls() {
    Routines::Runner::StopList(m_Calls);
}

bool Behaviour::HasCall(std::string_view name) const {
    return Routines::DelayedCall::Find(*this, name) != nullptr;
}

bool detail::CoroutineState::Advance() {
    if (!m_Frame)
        return false;
    if (m_IsRunning)
        throw std::logic_error("A routine can't advance itself");
    m_IsRunning = true;
    m_Frame.resume();
    m_IsRunning = false;
    if (!m_Frame.done())
        return true;
    const std::exception_ptr error = std::move(m_Promise.Error);
    Release();
    if (error)
        std::rethrow_exception(error);
    return false;
}

void detail::CoroutineState::Release() {
    if (const std::coroutine_handle<> frame = std::exchange(m_Frame, {}))
        frame.destroy();
}
