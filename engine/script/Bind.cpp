#include "engine/script/Bind.h"

#include "engine/base/Errors.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptCore.h"

#include <lua.hpp>

#include <algorithm>

namespace Bind {

const std::string& LabelOf(const ClassInfo& type) { return type.Label.empty() ? type.Name : type.Label; }

namespace {

// How many arguments a form can't do without: those with defaults may be left out, and so may places for further
// results.
int Required(const Form& form) {
    int count = form.ParameterCount - static_cast<int>(form.Defaults.size());
    while (count > 0 && (form.Parameters[count - 1]->Kind == ValueKind::Output ||
                         form.Parameters[count - 1]->Kind == ValueKind::Rest))
        --count;
    return count;
}
bool TakesRest(const Form& form) {
    return form.ParameterCount && form.Parameters[form.ParameterCount - 1]->Kind == ValueKind::Rest;
}
bool TakesCount(const Form& form, int given) {
    return given >= Required(form) && (given <= form.ParameterCount || TakesRest(form));
}

[[noreturn]] void Fail(const std::string& text) { throw ScriptError(text); }

[[noreturn]] void FailAsWhole(const FunctionSet& set) {
    if (set.IsConstructor)
        Fail("invalid arguments to ctor method: " + LabelOf(*set.Class) + ".New");
    Fail("invalid arguments to method: " + LabelOf(*set.Class) + "." + set.Name());
}

[[noreturn]] void FailAt(const FunctionSet& set, lua_State* state, int index, const ValueType& type) {
    if (set.OfObject && index == 1) {
        const ScriptBox* const box = ScriptBox::At(state, 1);
        if (lua_isnoneornil(state, 1) || (box && box->Id && !box->Target()))
            Fail("attempt to index " + set.Name() + " on a nil value");
    }
    if (set.OneErrorText || set.IsConstructor)
        FailAsWhole(set);
    const int position = set.OfObject ? index - 1 : index;
    const std::string place = position ? "argument " + std::to_string(position) : "the object";
    const std::string expected = position ? Expected(type) : "a " + set.Class->Name, received = Received(state, index);
    Fail(LabelOf(*set.Class) + "." + set.Name() + ": " + place + " must be " + expected +
         (received == expected ? " with numbers in it" : ", not " + received));
}

bool AreAlike(const ValueType& a, const ValueType& b) {
    return a.Kind == b.Kind && a.Form == b.Form && a.GetClass == b.GetClass && a.Element == b.Element;
}

// How well the arguments fit where the candidates differ; negative when they don't.
int Match(lua_State* state, const Form& form, const std::vector<const Form*>& candidates, int given) {
    int exact = 0;
    for (int i = 0; i < std::min(given, form.ParameterCount); ++i) {
        const ValueType& type = *form.Parameters[i];
        if (std::ranges::all_of(candidates, [&](const Form* other) {
                return i < other->ParameterCount && AreAlike(*other->Parameters[i], type);
            }))
            continue;
        switch (FitOf(state, i + 1, type)) {
        case Fit::No: return -1;
        case Fit::Anything: break;
        case Fit::Exactly: ++exact; break;
        }
    }
    return exact;
}

// The number of arguments selects, the object included. Where several forms have it, the first that fits at the places
// where they differ; one that says what it wants there goes before one that takes anything: `RandomPoint(centre, 5)` has a
// radius, not a place for the point.
const Form& Choose(const FunctionSet& set, lua_State* state, int given) {
    std::vector<const Form*> candidates;
    for (const ScriptMember* member : set.Forms)
        if (TakesCount(member->Call, given))
            candidates.push_back(&member->Call);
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
    const bool hasOneCount = set.Forms.size() == 1 && set.Forms.front()->Call.Defaults.empty();
    if (!hasOneCount || set.OneErrorText || set.IsConstructor)
        FailAsWhole(set);
    Fail("no overload for method takes '" + std::to_string(given) + "' arguments");
}

// Sets the thread in which native code would call scripts back.
struct Running {
    ScriptCore& Core;
    lua_State* const Outer;
    explicit Running(lua_State* state) : Core(*ScriptCore::Active), Outer(std::exchange(Core.Thread, state)) {}
    ~Running() { Core.Thread = Outer; }
};

int Call(const FunctionSet& set, lua_State* state) {
    const int given = lua_gettop(state);
    const Form& form = set.Only && set.Only->Call.ParameterCount == given ? set.Only->Call : Choose(set, state, given);
    // No more than needed: scripts and native code may call each other thousands of levels deep.
    auto* const arguments = static_cast<Argument*>(__builtin_alloca(form.ParameterCount * sizeof(Argument)));
    for (int i = 0; i < form.ParameterCount; ++i) {
        const ValueType& type = *form.Parameters[i];
        if (i < given) {
            if (!Read(state, i + 1, type, arguments[i])) [[unlikely]]
                FailAt(set, state, i + 1, type);
        } else if (type.Kind == ValueKind::Rest) {
            arguments[i].State = state;
            arguments[i].Index = i + 1;
        } else if (const int standard = i - (form.ParameterCount - static_cast<int>(form.Defaults.size()));
                   standard >= 0) {
            arguments[i] = ScriptArgument(form.Defaults[standard], type).Leave();
        }
    }
    return form.Call(state, form, arguments);
}

}  // namespace

namespace {

template <class F> int Guard(lua_State* state, F&& function) {
    // The error is raised behind the catch block: raising it unwinds this frame, which must hold nothing by then.
    try {
        const Running running(state);
        return function();
    } catch (const ScriptError& error) {
        ScriptCore::Active->InnerText = error.what();
        ScriptCore::Active->InnerStack = error.Stack();
        PushText(state, error.what());
    } catch (const std::exception& error) {
        PushText(state, error.what());
    }
    return lua_error(state);
}

}  // namespace

int Guarded(lua_State* state, int (*function)(lua_State*)) {
    return Guard(state, [=] { return function(state); });
}

int CallNative(lua_State* state) {
    const auto& set = *static_cast<const FunctionSet*>(lua_touserdata(state, lua_upvalueindex(1)));
    return Guard(state, [&] { return Call(set, state); });
}

// --- Variables ---

namespace {

// Where a plain field is. The script's object stands first.
void* FieldOf(const FunctionSet& set, lua_State* state) {
    const ScriptMember& member = *set.Forms.front();
    if (member.Address)
        return member.Address;
    const ScriptBox* const box = ScriptBox::At(state, 1);
    void* const instance = !box ? nullptr : box->Id ? box->Target() : box->Record;
    if (!instance || !box->Type->IsA(*set.Class)) [[unlikely]]
        FailAt(set, state, 1, {.Kind = ValueKind::Object, .GetClass = nullptr});
    return static_cast<char*>(instance) + member.Offset;
}

int ReadField(lua_State* state) {
    const auto& set = *static_cast<const FunctionSet*>(lua_touserdata(state, lua_upvalueindex(1)));
    return Guard(state, [&] {
        set.Forms.front()->Field->Push(state, FieldOf(set, state));
        return 1;
    });
}

int WriteField(lua_State* state) {
    const auto& set = *static_cast<const FunctionSet*>(lua_touserdata(state, lua_upvalueindex(1)));
    return Guard(state, [&] {
        void* const field = FieldOf(set, state);
        const ValueType& type = *set.Forms.front()->Field;
        const int index = set.OfObject ? 2 : 1;
        Argument argument;
        if (!Read(state, index, type, argument))
            FailAt(set, state, index, type);
        type.Assign(field, argument);
        return 0;
    });
}

int CallForm(lua_State* state, const Form& (*formOf)(const ScriptMember&)) {
    const auto& set = *static_cast<const FunctionSet*>(lua_touserdata(state, lua_upvalueindex(1)));
    return Guard(state, [&] {
        const Form& form = formOf(*set.Forms.front());
        Argument arguments[2];
        for (int i = 0; i < form.ParameterCount; ++i)
            if (!Read(state, i + 1, *form.Parameters[i], arguments[i])) [[unlikely]]
                FailAt(set, state, i + 1, *form.Parameters[i]);
        return form.Call(state, form, arguments);
    });
}
int ReadProperty(lua_State* state) {
    return CallForm(state, [](const ScriptMember& member) -> const Form& { return member.Call; });
}
int WriteProperty(lua_State* state) {
    return CallForm(state, [](const ScriptMember& member) -> const Form& { return member.Set; });
}

}  // namespace

int (*GetterOf(const ScriptMember& member))(lua_State*) {
    return member.Field ? ReadField : member.Call ? ReadProperty : nullptr;
}
int (*SetterOf(const ScriptMember& member))(lua_State*) {
    return member.Field ? (member.ReadOnly || !member.Field->Assign ? nullptr : WriteField)
                        : member.Set ? WriteProperty : nullptr;
}

void OneErrorText(std::vector<ScriptMember>& members, std::string_view function) {
    for (ScriptMember& member : members)
        if (function.empty() || member.Name == function)
            member.OneErrorText = true;
}

bool CallByName(Object& object, std::string_view function, const ScriptValue& argument) {
    for (const ClassInfo* type = &object.GetClass(); type; type = type->Base)
        for (const ScriptMember& member : type->Members) {
            if (member.Name != function || member.IsVariable || !member.OfObject)
                continue;
            const Form& form = member.Call;
            const int standard = form.ParameterCount - static_cast<int>(form.Defaults.size());
            if (standard > 2)
                continue;
            std::vector<Argument> arguments(form.ParameterCount);
            arguments[0].Instance.Target = &object;
            std::vector<std::unique_ptr<ScriptArgument>> held;
            for (int i = 1; i < form.ParameterCount; ++i) {
                held.push_back(std::make_unique<ScriptArgument>(
                    i == 1 && (standard == 2 || !argument.IsNil()) ? argument : form.Defaults[i - standard],
                    *form.Parameters[i]));
                arguments[i] = held.back()->Get();
            }
            form.Call(nullptr, form, arguments.data());
            return true;
        }
    return false;
}

}  // namespace Bind
