/*
 * Hands native callbacks to scripts as Lua functions, and finds them again when scripts pass such
 * a function back. PushCallback puts a copy of the callback in a box, makes a closure of
 * CallCallback over it and stores that in a registry table, under a key made of the callback's
 * identity. CallCallback reads the script's arguments and passes them to the type's Call.
 * FindCallback goes from the closure's upvalues back to the callback.
 */
#include "engine/script/Callback.h"

#include "engine/log/ScriptError.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCalls.h"
#include "engine/script/ScriptCore.h"

#include <lua.hpp>

#include <new>

bool CallbackIdentity::operator==(const CallbackIdentity& other) const {
    return m_Owner.IsSame(other.m_Owner) && m_Record == other.m_Record && m_Method == other.m_Method && m_Script == other.m_Script &&
           m_ScriptOwner == other.m_ScriptOwner;
}

void CallbackIdentity::HoldAnew() {
    m_Script.HoldAnew();
    m_ScriptOwner.HoldAnew();
}

bool CallbackIdentity::IsEmpty() const { return !m_Script && m_Method == std::array<std::byte, 16>{}; }

namespace Bind {

// Starts at 1, since IsEmpty takes an all-zero m_Method for no native function. Two callbacks made
// from the same lambda get different numbers and so differ, while copies of one callback share its
// number.
std::uint64_t NextCallbackNumber() {
    static std::uint64_t number = 0;
    return ++number;
}

namespace {

const std::shared_ptr<void>& CallbackAt(lua_State* state, int index) {
    return static_cast<const ScriptBox*>(lua_touserdata(state, index))->Owner;
}

// The Lua function that stands for a callback: see PushCallback. Upvalues: the callback, its type.
int CallCallback(lua_State* state) {
    return Guarded(state, [](lua_State* state) -> int {
        const auto& type = *static_cast<const CallbackType*>(lua_touserdata(state, lua_upvalueindex(2)));
        // Holds a reference of its own, so that the callback lives until the call ends even if the
        // box lets go of it meanwhile.
        const std::shared_ptr<void> callback = CallbackAt(state, lua_upvalueindex(1));
        if (!callback)  // already freed: a garbage lpeg pattern in a table with weak keys may still call this function
            return 0;
        std::array<Argument, 16> arguments;
        for (int i = 0; i < type.ParameterCount; ++i)
            if (!Read(state, i + 1, *type.Parameters[i], arguments.at(i)))
                throw ScriptError("argument " + std::to_string(i + 1) + " of a callback must be " + Expected(*type.Parameters[i]) +
                                  ", not " + Received(state, i + 1));
        return type.Call(state, *static_cast<const CallbackIdentity*>(callback.get()), arguments.data());
    });
}

// What tells callbacks apart, as a key of a table.
struct CallbackKey {
    const CallbackType* Type;
    std::int64_t Owner;
    const void* Record;
    std::array<std::byte, 16> Method;
    const void* Script;
    const void* ScriptOwner;
};

}  // namespace

// For equal callbacks, scripts get the same function, as long as they hold it.
void PushCallback(lua_State* state, const CallbackType& type, const CallbackIdentity& callback) {
    if (callback.IsEmpty())
        return lua_pushnil(state);
    if (callback.m_Script && !callback.m_ScriptOwner)
        return Convert<ScriptFunction>::Push(state, callback.m_Script);

    // The raw bytes of this struct become the key, so equal callbacks must give equal bytes in
    // each field. The type belongs to it because FindCallback refuses a function made for another
    // type.
    const CallbackKey key{
        &type,
        callback.m_Owner.Id(),
        callback.m_Record,
        callback.m_Method,
        callback.m_Script.Identity(),
        callback.m_ScriptOwner.Identity()};
    lua_rawgeti(state, LUA_REGISTRYINDEX, ScriptCore::Active->Callbacks);
    PushText(state, {reinterpret_cast<const char*>(&key), sizeof key});
    lua_pushvalue(state, -1);
    lua_rawget(state, -3);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        ScriptBox* const box = new (lua_newuserdata(state, sizeof(ScriptBox))) ScriptBox{.Magic = &ScriptBox::Mark};
        lua_rawgeti(state, LUA_REGISTRYINDEX, ScriptCore::Active->Classes[nullptr].Metatable);
        lua_setmetatable(state, -2);
        // Until HoldAnew, the copy shares its script references with the original, whose Release
        // would then also affect the function that scripts hold.
        const std::shared_ptr<CallbackIdentity> copy = type.Copy(callback);
        copy->HoldAnew();
        box->Owner = copy;
        lua_pushlightuserdata(state, const_cast<CallbackType*>(&type));
        lua_pushcclosure(state, CallCallback, 2);
        lua_pushvalue(state, -2);
        lua_pushvalue(state, -2);
        lua_rawset(state, -5);
    }
    lua_replace(state, -3);
    lua_pop(state, 1);
}

const CallbackIdentity* FindCallback(const Argument& argument, const CallbackType& type) {
    lua_State* const state = argument.State;
    if (lua_tocfunction(state, argument.Index) != CallCallback)
        return nullptr;
    // Only closures made by PushCallback get here, so both upvalues exist: the type ends up at -2,
    // the box at -1. The argument's index must count from the bottom of the stack, as these pushes
    // move the top.
    lua_getupvalue(state, argument.Index, 2);
    lua_getupvalue(state, argument.Index, 1);
    const bool same = lua_touserdata(state, -2) == &type;
    const void* const callback = CallbackAt(state, -1).get();
    lua_pop(state, 2);
    return same ? static_cast<const CallbackIdentity*>(callback) : nullptr;
}

}  // namespace Bind
