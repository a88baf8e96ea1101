#include "engine/script/CompiledCalls.h"

#include "engine/object/Class.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCalls.h"
#include "engine/script/ShapeFields.h"

#include <algorithm>
#include <limits>
#include <span>

double CompiledCalls::Numbers[16];
bool CompiledCalls::IsUnderWay = false;

namespace {

using namespace Bind;

bool IsMadeOfNumbers(const ValueType& type) { return type.AsNumber || ComesAsNumbers(type); }
bool IsObject(const ValueType& type) { return type.Kind == ValueKind::Object || type.Kind == ValueKind::Record; }
int NumbersIn(const ValueType& type) { return IsObject(type) ? 0 : type.AsNumber ? 1 : CountOf(type.Form); }

// The bits of any other would be something else than a number to scripts.
double Sound(double number) { return number == number ? number : -std::numeric_limits<double>::quiet_NaN(); }

void Leave(const ValueType& type, const void* value) {
    if (type.AsNumber)
        CompiledCalls::Numbers[0] = Sound(type.AsNumber(value));
    else
        std::transform(static_cast<const float*>(value), static_cast<const float*>(value) + CountOf(type.Form),
                       CompiledCalls::Numbers, Sound);
}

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

int ReadVariable(void* object, const FunctionSet* set) noexcept {
    const void* const field = FieldOf(*set, ScriptBox::Of(object));
    if (!field)
        return 0;
    Leave(*set->Variable->Field, field);
    return 1;
}

int WriteVariable(void* object, const FunctionSet* set) noexcept {
    void* const field = FieldOf(*set, ScriptBox::Of(object));
    Argument argument;
    if (!field || !Take(CompiledCalls::Numbers, *set->Variable->Field, argument))
        return 0;
    set->Variable->Field->Assign(field, argument);
    return 1;
}

int RunForm(void* object, const FunctionSet* set) noexcept {
    const Form& form = *set->Only;
    Argument arguments[std::size(CompiledCalls::Numbers) + 1];
    const double* numbers = CompiledCalls::Numbers;
    for (int i = 0; i < form.ParameterCount; ++i) {
        const ValueType& type = *form.Parameters[i];
        if (!(IsObject(type) ? ReadInstance(ScriptBox::Of(object), type, arguments[i]) : Take(numbers, type, arguments[i])))
            return 0;
        numbers += NumbersIn(type);
    }
    alignas(double) std::byte value[4 * sizeof(float)];
    CompiledCalls::IsUnderWay = true;
    form.Compute(form, arguments, value);
    CompiledCalls::IsUnderWay = false;
    if (form.Gives)
        Leave(*form.Gives, value);
    return 1;
}

}  // namespace

CompiledCalls::Call CompiledCalls::ToRead(const FunctionSet& set) { return IsMadeOfNumbers(*set.Variable->Field) ? ReadVariable : nullptr; }
CompiledCalls::Call CompiledCalls::ToWrite(const FunctionSet& set) { return IsMadeOfNumbers(*set.Variable->Field) ? WriteVariable : nullptr; }

CompiledCalls::Call CompiledCalls::ToRun(const FunctionSet& set) {
    if (!set.Only || !set.Only->IsForCompiled)
        return nullptr;
    const std::span parameters(set.Only->Parameters, set.Only->ParameterCount);
    int numbers = 0;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        if (i && IsObject(*parameters[i]))
            return nullptr;
        numbers += NumbersIn(*parameters[i]);
    }
    return numbers <= static_cast<int>(std::size(Numbers)) ? RunForm : nullptr;
}
