/*
 * Gives compiled scripts plain C functions that read a variable, write one or run a native
 * function without the Lua state. ToRead, ToWrite and ToRun pick an instance of Taking with as
 * many double parameters as the values need, or null. When called, it gathers the numbers in an
 * array, and the work function turns them into Arguments and leaves what it gets in s_Result.
 * Result reads it from there, so it has to be asked before the next call overwrites it.
 */
#include "engine/script/CompiledCalls.h"

#include "engine/object/Class.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCalls.h"
#include "engine/script/ShapeFields.h"

#include <algorithm>
#include <limits>
#include <span>

bool CompiledCalls::IsUnderWay = false;

namespace {

using namespace Bind;

constexpr int MostNumbers = 16;
double s_Result[4];

bool IsMadeOfNumbers(const ValueType& type) { return type.AsNumber || ComesAsNumbers(type); }
bool IsObject(const ValueType& type) { return type.Kind == ValueKind::Object || type.Kind == ValueKind::Record; }
int NumbersIn(const ValueType& type) { return IsObject(type) ? 0 : type.AsNumber ? 1 : CountOf(type.Form); }

// The bits of any other would be something else than a number to scripts.
double Sound(double number) { return number == number ? number : -std::numeric_limits<double>::quiet_NaN(); }

// A lone number goes to place 0, a vector's floats to the places from 0 on; the places after them
// keep their former values.
void Leave(const ValueType& type, const void* value) {
    if (type.AsNumber)
        s_Result[0] = Sound(type.AsNumber(value));
    else
        std::transform(static_cast<const float*>(value), static_cast<const float*>(value) + CountOf(type.Form), s_Result, Sound);
}

// Leaves State and Index unset, so it suits only kinds whose value fits into the Argument itself.
// Where it gives false, the call gives 0.
bool Take(const double* numbers, const ValueType& type, Argument& argument) {
    argument.IsMissing = false;
    switch (type.Kind) {
    case ValueKind::Bool: argument.Truth = *numbers != 0; return true;
    case ValueKind::Integer: return ReadInteger(*numbers, type.Size, argument.Integer);
    case ValueKind::Real: argument.Real = *numbers; return true;
    default: std::transform(numbers, numbers + CountOf(type.Form), argument.Floats, [](double n) { return static_cast<float>(n); });
    }
    return true;
}

bool ReadVariable(void* object, const FunctionSet& set, const double*) {
    const void* const field = FieldOf(set, ScriptBox::Of(object));
    if (!field)
        return false;
    Leave(*set.Variable->Field, field);
    return true;
}

bool WriteVariable(void* object, const FunctionSet& set, const double* numbers) {
    void* const field = FieldOf(set, ScriptBox::Of(object));
    Argument argument;
    if (!field || !Take(numbers, *set.Variable->Field, argument))
        return false;
    set.Variable->Field->Assign(field, argument);
    return true;
}

// Reads all arguments before Compute runs. So when it gives false, nothing has happened yet, and
// the caller can repeat the call through the state without doing it twice. For an object, a
// Vector3 and a number, the object uses none of the numbers, the vector the first three and the
// last parameter the fourth.
bool RunForm(void* object, const FunctionSet& set, const double* numbers) {
    const Form& form = *set.Only;
    Argument arguments[MostNumbers + 1];
    for (int i = 0; i < form.ParameterCount; ++i) {
        const ValueType& type = *form.Parameters[i];
        if (!(IsObject(type) ? ReadInstance(ScriptBox::Of(object), type, arguments[i]) : Take(numbers, type, arguments[i])))
            return false;
        numbers += NumbersIn(type);
    }
    alignas(double) std::byte value[4 * sizeof(float)];
    CompiledCalls::IsUnderWay = true;
    form.Compute(form, arguments, value);
    CompiledCalls::IsUnderWay = false;
    if (form.Gives)
        Leave(*form.Gives, value);
    return true;
}

using Work = bool (*)(void* object, const FunctionSet& set, const double* numbers);

template <std::size_t> using Number = double;
template <Work Do, std::size_t... Places> CompiledCalls::Call Taking(std::index_sequence<Places...>) {
    int (*const call)(void*, const FunctionSet*, Number<Places>...) =
        [](void* object, const FunctionSet* set, Number<Places>... numbers) noexcept -> int {
        // The added 0 keeps the array from being empty when there are no numbers.
        const double all[] = {numbers..., 0};
        return Do(object, *set, all);
    };
    // Call is only a common type to return: the caller has to use the true signature, with exactly
    // this many doubles.
    return reinterpret_cast<CompiledCalls::Call>(call);
}
// Turns a count known at run time into one known to the compiler, by stepping down from
// MostNumbers: for 3, it tries 16, 15 and so on until 3 < Count no longer holds. A count above 16
// would get the function for 16, so ToRun checks that first.
template <Work Do, int Count = MostNumbers> CompiledCalls::Call Taking(int count) {
    if constexpr (Count > 0)
        if (count < Count)
            return Taking<Do, Count - 1>(count);
    return Taking<Do>(std::make_index_sequence<Count>());
}

}  // namespace

double CompiledCalls::Result(int place) { return s_Result[place]; }

CompiledCalls::Call CompiledCalls::ToRead(const FunctionSet& set) {
    return IsMadeOfNumbers(*set.Variable->Field) ? Taking<ReadVariable>(0) : nullptr;
}
CompiledCalls::Call CompiledCalls::ToWrite(const FunctionSet& set) {
    const ValueType& type = *set.Variable->Field;
    return IsMadeOfNumbers(type) ? Taking<WriteVariable>(NumbersIn(type)) : nullptr;
}

CompiledCalls::Call CompiledCalls::ToRun(const FunctionSet& set) {
    if (!set.Only || !set.Only->IsForCompiled)
        return nullptr;
    const std::span parameters(set.Only->Parameters, set.Only->ParameterCount);
    int numbers = 0;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        // There is just one object pointer in a call, and RunForm would give it to each object
        // parameter, so only the first parameter may be one.
        if (i && IsObject(*parameters[i]))
            return nullptr;
        numbers += NumbersIn(*parameters[i]);
    }
    return numbers <= MostNumbers ? Taking<RunForm>(numbers) : nullptr;
}
