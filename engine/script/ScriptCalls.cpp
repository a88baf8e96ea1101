#include "engine/script/ScriptCalls.h"

#include "engine/base/FreedLater.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/script/ErrorHints.h"
#include "engine/script/MissingGlobal.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptValue.h"
#include "engine/script/ShapeFields.h"

#include <lua.hpp>

#include <algorithm>
#include <utility>

namespace Bind {

const std::string& LabelOf(const ClassInfo& type) { return type.Label.empty() ? type.Name : type.Label; }

std::string OnlyObjectOf(const ClassInfo& type) {
    for (const std::string_view name : {"Instance", "_Instance", "_instance", "Inst", "GetInst", "GetInstance"})
        for (const ScriptMember& member : type.Members)
            if (member.Name == name)
                return type.Name + "." + member.Name + (member.IsVariable ? "" : "()");
    return "";
}

namespace {

// How many arguments a form needs at least. Arguments with default values can be left out, and so can output parameters
// and OpenArguments at the end.
int Required(const Form& form) {
    int count = form.ParameterCount - static_cast<int>(form.Defaults.size());
    while (count > 0 && (form.Parameters[count - 1]->Kind == ValueKind::Output || form.Parameters[count - 1]->Kind == ValueKind::Rest))
        --count;
    return count;
}
bool TakesRest(const Form& form) { return form.ParameterCount && form.Parameters[form.ParameterCount - 1]->Kind == ValueKind::Rest; }
bool TakesCount(const Form& form, int given) { return given >= Required(form) && (given <= form.ParameterCount || TakesRest(form)); }

[[noreturn]] void Fail(const std::string& text) { throw ScriptError(text); }

// Throws the error, with a hint when somebody has written "." for ":". In `panel.Find("Buy")`, the object is missing,
// and each argument is taken for the one before it.
[[noreturn]] void FailCall(const FunctionSet& set, lua_State* state, const std::string& text) {
    const ScriptBox* const box = ScriptBox::At(state, 1);
    if (set.OfObject && !(box && box->Type && box->Type->IsA(*set.Class))) {
        Argument first;
        const bool isClass = Read(state, 1, {.Kind = ValueKind::Type}, first) && first.Type == set.Class;
        const std::string object = isClass ? OnlyObjectOf(*set.Class) : "";
        ErrorHints::Because(text, object.empty() ? "A function of an object is called with a colon: thing:" + set.Name + "(...)"
                                                 : set.Name + " belongs to an object: " + object + ":" + set.Name + "(...)");
    }
    Fail(text);
}

// Returns how scripts call this form, such as "thing:Turn(Vector3, number)".
std::string Written(const FunctionSet& set, const Form& form) {
    std::string parameters;
    for (int i = set.OfObject; i < form.ParameterCount; ++i)
        parameters += (parameters.empty() ? "" : ", ") + KindOf(*form.Parameters[i]);
    return (set.OfObject ? "thing:" : LabelOf(*set.Class) + ".") + set.Name + "(" + parameters + ")";
}

// Fails because no form takes this number or these types of arguments. The hint lists the forms, unless FailCall has
// another one.
[[noreturn]] void FailForms(const FunctionSet& set, lua_State* state, const std::string& text) {
    std::string forms;
    for (const Form* form : set.Forms)
        forms += (forms.empty() ? "It is called like this: " : " or ") + Written(set, *form);
    ErrorHints::Because(text, forms);
    FailCall(set, state, text);
}

[[noreturn]] void FailAsWhole(const FunctionSet& set, lua_State* state) {
    FailForms(set, state,
              set.IsConstructor ? "invalid arguments to ctor method: " + LabelOf(*set.Class) + ".New"
                                : "invalid arguments to method: " + LabelOf(*set.Class) + "." + set.Name);
}

[[noreturn]] void FailAt(const FunctionSet& set, lua_State* state, int parameter, const ValueType& type, const std::string& received) {
    if (set.OfObject && parameter == 1) {
        const ScriptBox* const box = ScriptBox::At(state, 1);
        if (lua_isnoneornil(state, 1) || (box && box->Id && !box->Target()))
            Fail("attempt to index " + set.Name + " on a nil value");
    }
    if (set.OneErrorText || set.IsConstructor)
        FailAsWhole(set, state);
    const int position = set.OfObject ? parameter - 1 : parameter;
    const std::string place = !position ? ": the object" : set.Variable ? "" : ": argument " + std::to_string(position);
    const std::string expected = position ? Expected(type) : "a " + set.Class->Name;
    const std::string text = LabelOf(*set.Class) + "." + set.Name + place + " must be " + expected +
                             (received == expected ? " with numbers in it" : ", not " + received);
    if (received == "nil")
        MissingGlobal::Explain(state, text);
    FailCall(set, state, text);
}

bool AreAlike(const ValueType& a, const ValueType& b) {
    return a.Kind == b.Kind && a.Form == b.Form && a.GetClass == b.GetClass && a.Element == b.Element;
}

// Returns how many arguments fit exactly, among the parameters in which the candidates differ; -1 when one doesn't fit.
int Match(lua_State* state, const Form& form, const std::vector<const Form*>& candidates, int given) {
    int exact = 0;
    for (int i = 0; i < std::min(given, form.ParameterCount); ++i) {
        const ValueType& type = *form.Parameters[i];
        if (std::ranges::all_of(
                candidates, [&](const Form* other) { return i < other->ParameterCount && AreAlike(*other->Parameters[i], type); }))
            continue;
        switch (FitOf(state, i + 1, type)) {
        case Fit::No: return -1;
        case Fit::Anything: break;
        case Fit::Exactly: ++exact; break;
        }
    }
    return exact;
}

// Chooses the form by the number of arguments, the object included. If several take that number, the first one with the
// most exact matches, among the parameters in which they differ: a number chooses a form with a `float` there, and not
// one with an output parameter `Vector3&`, which would take anything.
const Form& Choose(const FunctionSet& set, lua_State* state, int given) {
    std::vector<const Form*> candidates;
    for (const Form* form : set.Forms)
        if (TakesCount(*form, given))
            candidates.push_back(form);
    if (candidates.size() == 1)
        return *candidates.front();
    const Form* best = nullptr;
    int bestMatch = -1;
    for (const Form* form : candidates)
        if (const int match = Match(state, *form, candidates, given); match > bestMatch) {
            best = form;
            bestMatch = match;
        }
    if (best)
        return *best;
    const bool hasOneCount = set.Forms.size() == 1 && set.Forms.front()->Defaults.empty();
    if (!hasOneCount || set.OneErrorText || set.IsConstructor)
        FailAsWhole(set, state);
    FailForms(set, state, "no overload for method takes '" + std::to_string(given) + "' arguments");
}

// Sets the Lua thread (coroutine) in which native code calls scripts back.
struct Running {
    ScriptCore& Core;
    lua_State* const Outer;
    const FreedLater FreesLater;
    explicit Running(lua_State* state) : Core(*ScriptCore::Active), Outer(std::exchange(Core.Thread, state)) {}
    ~Running() { Core.Thread = Outer; }
};

// Replaces the numbers that a form has pushed by the vector or other value that they make up.
int MakeValue(lua_State* state, Shape shape, int count) {
    float floats[4];
    for (int i = 0; i < count; ++i)
        floats[i] = static_cast<float>(lua_tonumber(state, i - count));
    lua_pop(state, count);
    PushFloats(state, shape, floats);
    return 1;
}

int Call(const FunctionSet& set, lua_State* state) {
    const int given = lua_gettop(state);
    const Form& form = set.Only && set.Only->ParameterCount == given ? *set.Only : Choose(set, state, given);
    // Takes no more stack than needed, as scripts and native code may call each other thousands of levels deep.
    auto* const arguments = static_cast<Argument*>(__builtin_alloca(form.ParameterCount * sizeof(Argument)));
    for (int i = 0; i < form.ParameterCount; ++i) {
        const ValueType& type = *form.Parameters[i];
        if (i < given) {
            if (!Read(state, i + 1, type, arguments[i])) [[unlikely]]
                FailAt(set, state, i + 1, type, Received(state, i + 1));
        } else if (type.Kind == ValueKind::Rest) {
            arguments[i].State = state;
            arguments[i].Index = i + 1;
        } else if (const int standard = i - (form.ParameterCount - static_cast<int>(form.Defaults.size())); standard >= 0) {
            arguments[i] = ScriptArgument(form.Defaults[standard], type).Leave();
        }
    }
    const int results = form.Call(state, form, arguments);
    return form.Leaves == Shape::None ? results : MakeValue(state, form.Leaves, results);
}

// Reads an argument that CallDirect or WriteField gets, where vectors are separate numbers. Returns how many places of
// the Lua stack it takes.
int ReadDirect(const FunctionSet& set, lua_State* state, int parameter, int index, const ValueType& type, Argument& argument) {
    if (!ComesAsNumbers(type)) {
        if (!Read(state, index, type, argument)) [[unlikely]]
            FailAt(set, state, parameter, type, Received(state, index));
        return 1;
    }
    const int count = CountOf(type.Form);
    for (int i = 0; i < count; ++i) {
        const double number = lua_tonumber(state, index + i);
        // Either the script passed no vector at all: then its value is the last one on the stack. Or a field of its
        // vector is no number.
        if (number == 0 && lua_type(state, index + i) != LUA_TNUMBER) [[unlikely]]
            FailAt(set, state, parameter, type, lua_gettop(state) > index ? Expected(type) : Received(state, index));
        argument.Floats[i] = static_cast<float>(number);
    }
    return count;
}

template <class F> int Guard(lua_State* state, F&& function) {
    // Calls lua_error only after the catch blocks: it leaves this function without returning, and no C++ object, such as
    // the caught exception, may be alive here by then.
    try {
        const Running running(state);
        return function();
    } catch (const ScriptError& error) {
        ScriptCore::Active->InnerText = error.what();
        ScriptCore::Active->InnerStack = error.Stack();
        PushText(state, error.what());
    } catch (const UnnamedReference& error) {
        const ScriptBox* const box = ScriptBox::At(state, 1);
        const Object* const called = box && box->Id ? box->Target() : nullptr;
        PushText(state, called ? error.NamedFor(*called).what() : error.what());
    } catch (const std::exception& error) {
        PushText(state, error.what());
    }
    return lua_error(state);
}

}  // namespace

int Guarded(lua_State* state, int (*function)(lua_State*)) {
    return Guard(state, [=] { return function(state); });
}

namespace {

const FunctionSet& SetOf(lua_State* state) { return *static_cast<const FunctionSet*>(lua_touserdata(state, lua_upvalueindex(1))); }

}  // namespace

int CallNative(lua_State* state) {
    const FunctionSet& set = SetOf(state);
    return Guard(state, [&] { return Call(set, state); });
}

int CallDirect(lua_State* state) {
    const FunctionSet& set = SetOf(state);
    return Guard(state, [&] {
        const Form& form = *set.Only;
        auto* const arguments = static_cast<Argument*>(__builtin_alloca(form.ParameterCount * sizeof(Argument)));
        for (int i = 0, index = 1; i < form.ParameterCount; ++i)
            index += ReadDirect(set, state, i + 1, index, *form.Parameters[i], arguments[i]);
        return form.Call(state, form, arguments);
    });
}

namespace {

// Where the field is: in the object, which is the first argument; or at a fixed address, for a static variable.
void* FieldAt(const FunctionSet& set, lua_State* state) {
    if (set.Variable->Address)
        return set.Variable->Address;
    const ScriptBox* const box = ScriptBox::At(state, 1);
    void* const instance = !box ? nullptr : box->Id ? box->Target() : box->Record;
    if (!instance || !box->Type || !box->Type->IsA(*set.Class)) [[unlikely]]
        FailAt(set, state, 1, {.Kind = ValueKind::Object, .GetClass = nullptr}, Received(state, 1));
    return static_cast<char*>(instance) + set.Variable->Offset;
}

}  // namespace

int ReadField(lua_State* state) {
    const FunctionSet& set = SetOf(state);
    return Guard(state, [&] {
        const void* const field = FieldAt(set, state);
        const ValueType& type = *set.Variable->Field;
        if (ComesAsNumbers(type))
            return PushNumbers(state, static_cast<const float*>(field), CountOf(type.Form));
        type.Push(state, field);
        return 1;
    });
}

int WriteField(lua_State* state) {
    const FunctionSet& set = SetOf(state);
    return Guard(state, [&] {
        void* const field = FieldAt(set, state);
        const ValueType& type = *set.Variable->Field;
        const int place = set.OfObject ? 2 : 1;
        Argument argument;
        ReadDirect(set, state, place, place, type, argument);
        type.Assign(field, argument);
        return 0;
    });
}

}  // namespace Bind
