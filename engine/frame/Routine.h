#pragma once

#include "engine/frame/Operation.h"
#include "engine/object/Ref.h"

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>

class Behaviour;
class Routine;
class RoutineHandle;
class Routines;
class RoutineState;

// What a routine waits for. Holds no state of the wait, so several routines can use the same one. A default Wait, an
// empty routine and a null operation all wait for the next frame.
struct Wait {
    enum class Kind : std::uint8_t { NextFrame, Seconds, Operation, Routine, EndOfFrame, PhysicsStep };

    Wait() = default;
    Wait(Kind kind, float amount = 0) : What(kind), Amount(amount) {}
    // The routine goes on in the first later frame in which the operation is done.
    template <std::derived_from<::Operation> T>
    Wait(std::shared_ptr<T> operation) : What(operation ? Kind::Operation : Kind::NextFrame), Work(std::move(operation)) {}
    // Waits until the other routine has ended, and not at all if it already has. If the other routine was not started yet,
    // it begins when the wait does, on the same component.
    Wait(const ::Routine& routine);
    Wait(const RoutineHandle& routine);

    Kind What = Kind::NextFrame;
    float Amount = 0;
    std::shared_ptr<::Operation> Work;
    std::shared_ptr<RoutineState> Other;
};

// co_await one of these, an operation, another routine or the handle of one:
inline Wait NextFrame() { return {}; }
inline Wait Seconds(float seconds) { return {Wait::Kind::Seconds, seconds}; }  // of game time; goes on in the next frame at the earliest
inline Wait EndOfFrame() { return Wait::Kind::EndOfFrame; }                    // after the picture is finished
inline Wait NextPhysicsStep() { return Wait::Kind::PhysicsStep; }
template <std::predicate F> Wait Until(F condition);                           // asked once a frame, from the next one on

// One run of a routine, begun or not: a C++ coroutine, or a script's function that was passed to WrapLuaCoroutine. A component's
// StartRoutine runs it, and scripts wait for its end with Yield(routine).
class RoutineState : public std::enable_shared_from_this<RoutineState> {
public:
    RoutineState() = default;
    RoutineState(const RoutineState&) = delete;
    RoutineState& operator=(const RoutineState&) = delete;
    virtual ~RoutineState() = default;

    // For a routine that wasn't started on a component: runs it to its next wait. False when it has ended, failed or
    // was stopped. Its exceptions reach the caller.
    bool Advance();
    const Wait& Current() const { return m_Wait; }
    [[noreturn]] void Reset();  // can't be done, and throws: each run needs a new one

    // Whether the routine came to its end; false when it failed or was stopped.
    bool HasEnded() const { return m_Stage == Stage::Ended; }

protected:
    // Runs to the next wait, or to the end: then returns false.
    virtual bool Step() = 0;
    // Called when the routine has ended or was stopped: frees what it holds. Never called while it runs.
    virtual void Release() = 0;

    Wait m_Wait;

private:
    friend class Routines;
    enum class Stage : std::uint8_t { New, Running, Waiting, Ended, Stopped };

    Stage m_Stage = Stage::New;
    int m_WaitsSinceFrame = 0;
    std::uint64_t m_Order = 0;                // of starting
    std::shared_ptr<RoutineState> m_Self;     // keeps it in memory while it is under way
    Behaviour* m_Host = nullptr;
    const RoutineState* m_Outer = nullptr;    // the routine whose wait started this one; stopping that routine also stops this one
    RoutineState** m_Link = nullptr;          // what points to it in its host's list
    RoutineState* m_Next = nullptr;
    RoutineState* m_FirstWaiter = nullptr;    // the first of the routines that wait for its end
    RoutineState* m_NextWaiter = nullptr;
};

// Work that spans frames: a coroutine. As a member function of an Object, or of a class with std::enable_shared_from_this, it
// keeps that object in memory while it exists. It can also be a free function, or a lambda that captures nothing.
//
//     Routine LaunchManager::Connect() {
//         co_await Until([] { return Device::IsReachable(); });
//         co_await DownloadPackageList();      // another routine, run to its end
//     }
//
// It begins when it is started or awaited, and runs once. Exceptions do not cross co_await: whoever waits for a failed or stopped
// routine never goes on. Stopping a routine destroys its locals, so their destructors must not change anything in the game.
class Routine {
public:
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

inline Wait::Wait(const ::Routine& routine) : What(routine ? Kind::Routine : Kind::NextFrame), Other(routine.State()) {}
inline Wait::Wait(const RoutineHandle& routine) : What(routine ? Kind::Routine : Kind::NextFrame), Other(routine.State()) {}

// What the compiler needs to make coroutines of functions that return a Routine.
namespace detail {

template <class F>
class Condition final : public Operation {
public:
    explicit Condition(F holds) : m_Holds(std::move(holds)) {}
    bool IsDone() const override { return m_Holds(); }
    float Progress() const override { return 0; }

private:
    mutable F m_Holds;
};

struct RoutinePromiseBase;

class CoroutineState final : public RoutineState {
public:
    CoroutineState(std::coroutine_handle<> frame, RoutinePromiseBase& promise) : m_Frame(frame), m_Promise(promise) {}
    ~CoroutineState() override { CoroutineState::Release(); }

private:
    friend RoutinePromiseBase;
    bool Step() override;
    void Release() override;

    std::coroutine_handle<> m_Frame;
    RoutinePromiseBase& m_Promise;  // part of the frame
};

struct RoutinePromiseBase {
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    std::suspend_always await_transform(Wait wait) noexcept {
        State->m_Wait = std::move(wait);
        return {};
    }
    void return_void() {}
    void unhandled_exception() { Error = std::current_exception(); }

    CoroutineState* State = nullptr;
    std::exception_ptr Error;
    Keep<Object> KeptMaker;
    std::shared_ptr<const void> SharedMaker;
};

template <class T>
concept HasSharedOwner = requires(T& maker) { maker.shared_from_this(); };

// `Maker` is the class whose member function the coroutine is, the closure of a lambda, or void.
template <class Maker>
struct RoutinePromise : RoutinePromiseBase {
    RoutinePromise() = default;
    template <class First, class... Rest>
    explicit RoutinePromise(First& first, const Rest&...) {
        if constexpr (!std::is_same_v<std::remove_const_t<First>, Maker>)
            return;  // `first` is an argument: of a free function or of a lambda, whose closure is not passed here
        else if constexpr (std::derived_from<Maker, Object>)
            KeptMaker = const_cast<Maker*>(&first);
        else if constexpr (HasSharedOwner<Maker>)
            SharedMaker = first.shared_from_this();
    }

    Routine get_return_object() {
        // Here and not in the traits below, where a closure is still incomplete.
        if constexpr (!std::is_void_v<Maker>)
            static_assert(std::derived_from<Maker, Object> || HasSharedOwner<Maker> || std::is_empty_v<Maker>,
                          "A routine outlives the call that made it, but not what it was made from. Make it a member "
                          "function of an Object or of a class with std::enable_shared_from_this. A lambda must capture "
                          "nothing: give it what it needs as arguments.");
        auto state = std::make_shared<CoroutineState>(std::coroutine_handle<RoutinePromise>::from_promise(*this), *this);
        State = state.get();
        return Routine(std::move(state));
    }
};

// Arguments are copied into the routine, which outlives the call: what they point to may not.
template <class T>
concept SafeRoutineArgument = !std::is_reference_v<T> && !(std::is_pointer_v<T> && !std::is_function_v<std::remove_pointer_t<T>>) &&
                              !std::ranges::enable_borrowed_range<std::remove_cv_t<T>>;

}  // namespace detail

template <std::predicate F>
Wait Until(F condition) {
    return std::make_shared<detail::Condition<F>>(std::move(condition));
}

template <>
struct std::coroutine_traits<Routine> {
    using promise_type = ::detail::RoutinePromise<void>;
};

template <class First, class... Rest>
struct std::coroutine_traits<Routine, First, Rest...> {
    static constexpr bool HasMaker = std::is_reference_v<First> && std::is_class_v<std::remove_cvref_t<First>>;
    static_assert((HasMaker || ::detail::SafeRoutineArgument<First>) && (::detail::SafeRoutineArgument<Rest> && ...),
                  "A routine outlives the call that made it: take its arguments by value, objects as Ref, texts as "
                  "std::string; not by reference, pointer, string_view or span.");
    using promise_type = ::detail::RoutinePromise<std::conditional_t<HasMaker, std::remove_cvref_t<First>, void>>;
};
