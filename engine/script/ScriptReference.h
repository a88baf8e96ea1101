#pragma once

#include "engine/script/Convert.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

class ScriptValue;
struct ScriptCore;
namespace Bind {
class Calling;
}

// Keeps a Lua value for native code. Each time that a value comes from a script, it gets a new reference in the Lua registry,
// which all copies share. Once one of them calls Release, or the state is closed, the value is missing for all of them.
class ScriptReference {
public:
    ScriptReference() = default;
    ScriptReference(const ScriptReference& other);
    ScriptReference(ScriptReference&& other) noexcept : m_Hold(std::exchange(other.m_Hold, nullptr)) {}
    ScriptReference& operator=(ScriptReference other) noexcept {
        std::swap(m_Hold, other.m_Hold);
        return *this;
    }
    ~ScriptReference();

    explicit operator bool() const;
    // Lets go of the value, for all copies. A function that is running now is kept until it returns.
    void Release();

    // Gets a reference of its own to the same value, so that a Release of former copies no longer affects this one.
    void HoldAnew();

    // Whether both are the same Lua value, also by different references. Two missing ones are equal.
    bool operator==(const ScriptReference& other) const;

    const void* Identity() const;  // an address, different for any two values that exist; null when missing
    // What the value's `__tostring` returns, as for vectors; else the name of its type.
    std::string TextForm() const;

protected:
    friend class ScriptValue;
    friend class Bind::Calling;
    struct Hold;

    // Refers to the value at this place of the Lua stack, and leaves it there.
    ScriptReference(lua_State* state, int index);
    void Push(lua_State* state) const;  // nil when missing

    Hold* m_Hold = nullptr;
};

namespace Bind {

// One call from native code into the scripts. Errors come out as ScriptError. The destructor restores the Lua stack.
class Calling {
public:
    // What is done with the target: it is called as a function, a field is read or set, or its length or text is read.
    enum class What { Function, Get, Set, Length, Text };
    explicit Calling(const ScriptReference& target, What what = What::Function);
    // For a C function that uses the Lua API: Run calls it, and throws its Lua errors as ScriptError, too.
    Calling(ScriptCore& core, int (*function)(lua_State*));
    ~Calling();
    Calling(const Calling&) = delete;
    Calling& operator=(const Calling&) = delete;

    explicit operator bool() const { return m_State != nullptr; }  // there is something to call
    lua_State* State() const { return m_State; }
    void Run(int arguments, int results);
    // Returns the result with this number, counted from 1. Throws ScriptError when it is of another type; nil always fits.
    Argument Result(int number, const ValueType& type) const;
    int ResultCount() const;

private:
    Calling() = default;
    void Begin(ScriptCore& core);

    ScriptCore* m_Core = nullptr;
    ScriptCore* m_Outer = nullptr;
    lua_State* m_State = nullptr;
    int m_Bottom = 0;
};

}  // namespace Bind

// A function of the scripts.
class ScriptFunction : public ScriptReference {
public:
    ScriptFunction() = default;
    ScriptFunction(std::nullptr_t) {}

    // Calls the function. Errors come out as ScriptError. When the function is missing, nothing happens, and the result is R().
    template <class R = void, class... A> R Call(const A&... arguments) const {
        Bind::Calling call(*this);
        if constexpr (std::is_void_v<R>) {
            if (call) {
                (Bind::Push(call.State(), arguments), ...);
                call.Run(sizeof...(A), 0);
            }
        } else {
            if (!call)
                return R();
            (Bind::Push(call.State(), arguments), ...);
            call.Run(sizeof...(A), 1);
            const Bind::Argument result = call.Result(1, Bind::Convert<R>::Type);
            return result.IsMissing ? R() : Bind::Convert<R>::Take(result);
        }
    }
    template <class... A> void operator()(const A&... arguments) const { Call<void>(arguments...); }

    // Calls the function with a list of arguments, and returns all its results.
    std::vector<ScriptValue> CallWith(const std::vector<ScriptValue>& arguments) const;

private:
    friend struct Bind::Convert<ScriptFunction>;
    friend class ScriptTable;
    friend class ScriptState;
    friend class ScriptValue;
    using ScriptReference::ScriptReference;
};

// A table of the scripts, kept as it is and not copied.
class ScriptTable : public ScriptReference {
public:
    ScriptTable() = default;
    ScriptTable(std::nullptr_t) {}

    // Returns a new, empty table; a missing one if no state is open.
    static ScriptTable Create();

    // Get returns R() when the field is nil, and throws ScriptError when it is of another type. Keys are texts, or numbers
    // counted from 1. The metamethods __index and __newindex are called.
    template <class R> R Get(const auto& key) const {
        Bind::Calling access(*this, Bind::Calling::What::Get);
        if (!access)
            return R();
        Bind::Push(access.State(), key);
        access.Run(2, 1);
        const Bind::Argument value = access.Result(1, Bind::Convert<R>::Type);
        return value.IsMissing ? R() : Bind::Convert<R>::Take(value);
    }
    void Set(const auto& key, const auto& value) const {
        Bind::Calling access(*this, Bind::Calling::What::Set);
        if (!access)
            return;
        Bind::Push(access.State(), key);
        Bind::Push(access.State(), value);
        access.Run(3, 0);
    }
    int Length() const;
    // Keys and values as they are now, in the table's own order.
    std::vector<std::pair<ScriptValue, ScriptValue>> Entries() const;

    // Calls the function in this field, with the table itself as its first argument. Does nothing when the field is nil.
    template <class R = void, class... A> R Call(std::string_view function, const A&... arguments) const {
        return Get<ScriptFunction>(function).template Call<R>(*this, arguments...);
    }

private:
    friend struct Bind::Convert<ScriptTable>;
    friend class ScriptFunction;
    friend class ScriptState;
    friend class ScriptValue;
    using ScriptReference::ScriptReference;
};

template <> struct Bind::Convert<ScriptFunction> {
    static constexpr ValueType Type{
        .Kind = ValueKind::Function, .MayBeMissing = true, .Push = PushValue<ScriptFunction>, .Assign = AssignValue<ScriptFunction>};
    static ScriptFunction Take(const Argument& argument) {
        return argument.IsMissing ? ScriptFunction() : ScriptFunction(argument.State, argument.Index);
    }
    static void Push(lua_State* state, const ScriptFunction& function) { function.Push(state); }
};
template <> struct Bind::Convert<ScriptTable> {
    static constexpr ValueType Type{
        .Kind = ValueKind::Table, .MayBeMissing = true, .Push = PushValue<ScriptTable>, .Assign = AssignValue<ScriptTable>};
    static ScriptTable Take(const Argument& argument) {
        return argument.IsMissing ? ScriptTable() : ScriptTable(argument.State, argument.Index);
    }
    static void Push(lua_State* state, const ScriptTable& table) { table.Push(state); }
};
