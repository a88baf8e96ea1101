/*
 * Runs functions once or repeatedly after a delay, as routine states in a list of the behaviour,
 * m_Calls, that is separate from its routines. The public methods wrap their arguments in a
 * DelayedCall, start it through Runner and later find it by name. Calls may share a name, and
 * cancelling by name stops them all.
 */
#include "engine/object/Behaviour.h"

#include "engine/frame/RoutineRunner.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/script/Bind.h"

#include <functional>
#include <stdexcept>
#include <string>
#include <utility>

// A function that is called later, or again and again. It waits like a routine, but also while its object is inactive.
class Routines::DelayedCall final : public RoutineState {
public:
    DelayedCall(std::string name, float firstDelaySeconds, float everySeconds, bool repeats, std::function<void()> function)
        : Name(std::move(name)), m_Function(std::move(function)), m_Every(everySeconds), m_Repeats(repeats) {
        m_Wait = Seconds(firstDelaySeconds);
    }

    // The first step only lets the initial delay begin, so even a delay of 0 doesn't call the
    // function in that step. With delays of 2 and 0.5, the function runs after 2 seconds and then
    // every 0.5. Returning false ends a single call.
    bool Step() override {
        if (!std::exchange(m_HasWaited, true))
            return true;
        const Behaviour& host = *m_Host;  // the function may cancel this call
        // An error ends this one run only: a repeating call keeps its schedule.
        try {
            m_Function();
        } catch (const std::exception&) {
            Lifecycle::ReportError(host, Name.c_str());
        }
        m_Wait = Seconds(m_Every);
        return m_Repeats;
    }

    static void Start(Behaviour& host, std::shared_ptr<DelayedCall> call) {
        if (host.HasSceneObject())
            Runner::Start(*call, host, host.m_Calls);
        else
            Log::Error("'" + call->Name + "' can't be called later on a missing object");
    }

    // Returns the first match. The casts rely on m_Calls holding nothing but DelayedCalls.
    static DelayedCall* Find(const Behaviour& host, std::string_view name) {
        for (RoutineState* call = host.m_Calls; call; call = Runner::Next(*call))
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

void Behaviour::CallLater(std::string name, float delaySeconds, std::function<void()> function) {
    using Call = Routines::DelayedCall;
    Call::Start(*this, std::make_shared<Call>(std::move(name), delaySeconds, 0.0f, false, std::move(function)));
}

void Behaviour::CallRepeatedly(std::string name, float firstDelaySeconds, float everySeconds, std::function<void()> function) {
    using Call = Routines::DelayedCall;
    Call::Start(*this, std::make_shared<Call>(std::move(name), firstDelaySeconds, everySeconds, true, std::move(function)));
}

// Returns a function that calls the host's registered method of this name, and throws if there is none.
static std::function<void()> MethodOf(Behaviour& host, std::string_view name) {
    // Copies the name, since the view may be gone when the call is due. The method is looked up at
    // each call, so a missing one is reported by Step then, not when the call is scheduled.
    return [&host, name = std::string(name)] {
        if (!Bind::CallByName(host, name))
            throw std::logic_error(host.GetClass().Name + " has registered no method " + name);
    };
}

void Behaviour::CallLater(std::string_view method, float delaySeconds) {
    // The method's name is also the call's name, so CancelCalls and HasCall work with it.
    CallLater(std::string(method), delaySeconds, MethodOf(*this, method));
}

void Behaviour::CallRepeatedly(std::string_view method, float firstDelaySeconds, float everySeconds) {
    CallRepeatedly(std::string(method), firstDelaySeconds, everySeconds, MethodOf(*this, method));
}

void Behaviour::CancelCalls(std::string_view name) {
    // Searches from the head again each time, because stopping a call changes the list.
    while (Routines::DelayedCall* call = Routines::DelayedCall::Find(*this, name))
        Routines::Runner::Stop(*call);
}

void Behaviour::CancelCalls() { Routines::Runner::StopList(m_Calls); }

bool Behaviour::HasCall(std::string_view name) const { return Routines::DelayedCall::Find(*this, name) != nullptr; }
