#include "engine/script/ScriptState.h"

#include "engine/base/Chain.h"
#include "engine/base/Errors.h"
#include "engine/frame/Routines.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptRoutine.h"

// The native half of the scripts' wait functions; the other half is the base script Bridge/Routines.

namespace {

Ref<Behaviour> s_Host;

// What a script may wait for: nothing or a plain value (the next frame), a condition, a routine, an operation.
Wait WaitFor(const ScriptValue& value) {
    switch (value.GetKind()) {
    case ScriptValue::Kind::Function:
        return Until([condition = value.As<ScriptFunction>()] {
            const ScriptValue holds = condition.Call<ScriptValue>();
            return !condition || (!holds.IsNil() && holds != ScriptValue(false));
        });
    case ScriptValue::Kind::Record:
        if (value.Holds<Operation>())
            return value.As<std::shared_ptr<Operation>>();
        if (value.Holds<RoutineState>())
            return value.As<Routine>();
        break;
    default: break;
    }
    return NextFrame();
}

Wait WaitFor(std::string_view kind, const ScriptValue& value) {
    if (kind == "seconds")
        return Seconds(value.As<float>());
    if (kind == "frame end")
        return EndOfFrame();
    if (kind == "physics step")
        return NextPhysicsStep();
    return WaitFor(value);
}

// A routine that does one wait for a script, and then calls `goOn`, which resumes the script.
class ScriptWait final : public RoutineState {
public:
    ScriptWait(Wait wait, ScriptFunction goOn) : m_GoOn(std::move(goOn)) { m_Wait = std::move(wait); }

private:
    bool Step() override {
        if (!std::exchange(m_Waited, true))
            return true;
        m_GoOn();
        return false;
    }
    void Release() override { m_GoOn = nullptr; }

    ScriptFunction m_GoOn;
    bool m_Waited = false;
};

// A Lua coroutine as a native routine. `advance` runs the coroutine to its next wait, and returns whether there is one, its
// kind, and what the coroutine waits for.
class ScriptCoroutine final : public RoutineState {
public:
    explicit ScriptCoroutine(ScriptFunction advance) : m_Advance(std::move(advance)) {}
    ~ScriptCoroutine() override { Chain::Free(std::move(m_Wait.Other)); }

private:
    bool Step() override {
        std::vector<ScriptValue> results = m_Advance.CallWith({});
        results.resize(3);
        if (results[0] != ScriptValue(true))
            return false;
        m_Wait = WaitFor(results[1].TextForm(), results[2]);
        return true;
    }
    void Release() override { m_Advance = nullptr; }

    ScriptFunction m_Advance;
};

struct RoutineBridge {};

const Class<RoutineBridge> s_BridgeClass("RoutineBridge", [](Builder<RoutineBridge>& c) {
    c.Function("Wait", [](std::string kind, ScriptValue value, ScriptFunction goOn) {
        if (!s_Host)
            throw TypeError("Nothing runs the waits of scripts.");
        return s_Host->StartRoutine(Routine(std::make_shared<ScriptWait>(WaitFor(kind, value), std::move(goOn))));
    });
    c.Function("IsUnderWay", &Routines::IsUnderWay);
    c.Function("IsLatest", &Routines::IsLatest);
    c.Function("Stop", [](RoutineHandle routine) {
        if (s_Host)
            s_Host->StopRoutine(routine);
    });
    c.Function("Wrap", [](ScriptFunction advance) { return Routine(std::make_shared<ScriptCoroutine>(std::move(advance))); });
});

}  // namespace

void ScriptState::RegisterWaits(Behaviour& host) { s_Host = &host; }
