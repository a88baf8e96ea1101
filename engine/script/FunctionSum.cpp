#include "engine/script/FunctionSum.h"

#include "engine/script/Event.h"

#include <lua.hpp>

namespace {

// Every sum is a closure of this C function. Its upvalue is the table of the sum's parts, which never changes: `+` and
// `-` make a new sum.
int CallParts(lua_State* state) {
    const int given = lua_gettop(state);
    const int count = static_cast<int>(lua_objlen(state, lua_upvalueindex(1)));
    luaL_checkstack(state, given + 2, "too many arguments");
    for (int part = 1; part <= count; ++part) {
        lua_rawgeti(state, lua_upvalueindex(1), part);
        for (int i = 1; i <= given; ++i)
            lua_pushvalue(state, i);
        lua_call(state, given, part == count ? LUA_MULTRET : 0);
    }
    return lua_gettop(state) - given;
}

// Pushes the parts of both operands, one behind the other. Returns how many the left one has.
int PushBoth(lua_State* state) {
    lua_settop(state, 2);
    const int left = FunctionSum::PushParts(state, 1);
    if (left < 0 || FunctionSum::PushParts(state, 2) < 0)
        luaL_error(state, "attempt to perform arithmetic on a %s value", luaL_typename(state, left < 0 ? 1 : 2));
    return left;
}

}  // namespace

int FunctionSum::Add(lua_State* state) {
    PushBoth(state);
    MakeOne(state, lua_gettop(state) - 2);
    return 1;
}

int FunctionSum::Subtract(lua_State* state) {
    int left = PushBoth(state);
    // For each part on the right, removes the last equal one on the left, if there is one.
    for (; lua_gettop(state) > 2 + left; lua_pop(state, 1))
        for (int i = 2 + left; i > 2; --i)
            if (lua_rawequal(state, i, -1)) {
                lua_remove(state, i);
                --left;
                break;
            }
    MakeOne(state, left);
    return 1;
}

int FunctionSum::PushParts(lua_State* state, int index) {
    if (lua_isnoneornil(state, index))
        return 0;
    if (const Bind::EventLink* event = Bind::EventAt(state, index))
        return event->PushListeners(state);
    if (!lua_isfunction(state, index))
        return -1;
    luaL_checkstack(state, 2, "sum");
    if (lua_tocfunction(state, index) != CallParts) {
        lua_pushvalue(state, index);
        return 1;
    }
    lua_getupvalue(state, index, 1);
    const int parts = lua_gettop(state);
    const int count = static_cast<int>(lua_objlen(state, parts));
    luaL_checkstack(state, count + 1, "sum");
    for (int i = 1; i <= count; ++i)
        lua_rawgeti(state, parts, i);
    lua_remove(state, parts);
    return count;
}

void FunctionSum::MakeOne(lua_State* state, int count) {
    if (count == 0)
        lua_pushnil(state);
    if (count < 2)
        return;
    lua_createtable(state, count, 0);
    lua_insert(state, -1 - count);
    for (int i = count; i > 0; --i)
        lua_rawseti(state, -1 - i, i);
    lua_pushcclosure(state, CallParts, 1);
}
