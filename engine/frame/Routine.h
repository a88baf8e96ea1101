#pragma once

#include "engine/frame/Operation.h"
#include "engine/object/Ref.h"

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

class Behaviour;
class Routine;
class RoutineHandle;

// What a routine waits for. Holds no progress of its own: one may serve many routines.
struct Wait {
    enum class Kind { NextFrame, Seconds, Until, EndOfFrame, PhysicsStep, Operation, Routine, Handle };

    Kind What = Kind::NextFrame;
    float Amount = 0;
    std::function<bool()> Condition;
    std::shared_ptr<::Operation> Work;
    std::shared_ptr<class RoutineState> Other;  // Routine: not started yet; Handle: under way
};

// co_await one of these:
Wait NextFrame();
Wait Seconds(float seconds);                     // of game time; never ends inside the call nor while time stands still
Wait Until(std::function<bool()> condition);     // asked once a frame, first in the next one
Wait EndOfFrame();                               // after the picture is finished
Wait NextPhysicsStep();
Wait Done(std::shared_ptr<Operation> operation); // the next frame in which it is done
Wait Ended(const RoutineHandle& routine);        // already ended: goes on at once

// One run of a routine, begun or not. Scripts and native code advance both kinds alike: a C++ coroutine and a script's.
class RoutineState : public std::enable_shared_from_this<RoutineState> {
public:
    virtual ~RoutineState() = default;

    // Runs to the next wait. False when it has ended. Errors come out as exceptions.
    virtual bool Advance() = 0;
    const Wait& Current() const { return m_Wait; }
    bool HasEnded() const { return m_Ended; }

protected:
    friend class Routines;
    Wait m_Wait;
    bool m_Ended = false;
};

// Work that spans frames: a coroutine that is a member function of an Object or of a class with
// std::enable_shared_from_this, which it keeps in memory while it exists.
//
//     Routine LaunchManager::Connect() {
//         co_await Until([] { return Device::IsReachable(); });
//         co_await DownloadPackageList();      // another routine, run to its end
//     }
//
// It begins when it is started or awaited. Exceptions do not cross co_await: whoever waits for a failed or stopped
// routine never goes on. Stopping destroys the locals, so none of them may have an effect in the game.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    explicit Routine(std::shared_ptr<RoutineState> state) : m_State(std::move(state)) {}

    const std::shared_ptr<RoutineState>& State() const { return m_State; }
    explicit operator bool() const { return m_State != nullptr; }

private:
    std::shared_ptr<RoutineState> m_State;
};

// A started routine: to stop it or to wait for its end.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : m_State(std::move(state)) {}

    bool HasEnded() const { return !m_State || m_State->HasEnded(); }
    const std::shared_ptr<RoutineState>& State() const { return m_State; }
    explicit operator bool() const { return m_State != nullptr; }

private:
    std::shared_ptr<RoutineState> m_State;
};
