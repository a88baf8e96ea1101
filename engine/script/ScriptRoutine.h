#pragma once

#include "engine/frame/Routine.h"
#include "engine/script/Convert.h"

// Passes routines to scripts and back. For scripts, a Routine, which may not have been started yet, and the
// RoutineHandle of a started one are of the same class.
template <class R> struct ConvertRoutine {
    static constexpr Bind::ValueType Type{
        .Kind = Bind::ValueKind::Record,
        .MayBeMissing = true,
        .GetClass = Bind::ClassOf<RoutineState>,
        .Push = Bind::PushValue<R>,
        .Assign = Bind::AssignValue<R>};
    static R Take(const Bind::Argument& argument) { return R(Bind::Convert<std::shared_ptr<RoutineState>>::Take(argument)); }
    static void Push(lua_State* state, const R& routine) { Bind::PushRecord(state, Bind::ClassOf<RoutineState>(), routine.State()); }
};
template <> struct Bind::Convert<Routine> : ConvertRoutine<Routine> {};
template <> struct Bind::Convert<RoutineHandle> : ConvertRoutine<RoutineHandle> {};
