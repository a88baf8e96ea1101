#include "engine/script/ScriptRoutine.h"

#include "engine/object/Class.h"

namespace {

const Class<RoutineState> s_RoutineClass("Routine", [](Builder<RoutineState>& c) {
    c.Property("HasEnded", &RoutineState::HasEnded);
    c.Function("Advance", &RoutineState::Advance);
    c.Function("Reset", &RoutineState::Reset);
    c.Function("Dispose", [](RoutineState&) {});  // does nothing: a routine frees what it holds when it has ended
});

const Class<Operation> s_OperationClass("Operation", [](Builder<Operation>& c) {
    c.Property("IsDone", &Operation::IsDone);
    c.Property("Progress", &Operation::Progress);
});

}  // namespace
