#include "engine/script/ScriptLibraries.h"

#include "engine/base/Stack.h"

#include <lua.hpp>

#include <algorithm>
#include <initializer_list>
#include <string_view>
#include <utility>

namespace {

using Names = std::initializer_list<std::string_view>;

// Removes all entries except for `names` from the table on top of the stack, and pops the table.
void KeepOnly(lua_State* state, Names names) {
    for (lua_pushnil(state); lua_next(state, -2); lua_pop(state, 1)) {
        if (lua_type(state, -2) == LUA_TSTRING && std::ranges::find(names, lua_tostring(state, -2)) != names.end())
            continue;
        lua_pushvalue(state, -2);
        lua_pushnil(state);
        lua_rawset(state, -5);
    }
    lua_pop(state, 1);
}

// Calls the original function, which one of the functions below replaces, with the arguments that are on the stack.
int CallOwn(lua_State* state) {
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_insert(state, 1);
    lua_call(state, lua_gettop(state) - 1, LUA_MULTRET);
    return lua_gettop(state);
}

// Replaces `load` and `loadstring`. Takes source text only: LuaJIT doesn't verify bytecode, so a crafted chunk could read
// and write any memory. Checks the stack, as a function that gives the text part by part may call `load` again, without end.
int LoadText(lua_State* state) {
    if (!HasStack())
        return luaL_error(state, "stack overflow");
    lua_settop(state, 4);
    lua_pushliteral(state, "t");
    lua_replace(state, 3);
    return CallOwn(state);
}

// Replaces `string.gsub`. The original has a large buffer on the program's stack while it calls a script's function,
// which may call `gsub` again, without end.
int Substitute(lua_State* state) {
    if (!HasStack())
        return luaL_error(state, "stack overflow");
    return CallOwn(state);
}

// Replaces `debug.getinfo`. Its result has no `func`: with that, a script could get and call inner functions of the
// bridge, which don't check their arguments.
int GetInfo(lua_State* state) {
    const int what = lua_isthread(state, 1) ? 2 : 1;
    if (lua_type(state, what) == LUA_TNUMBER && (what == 1 || lua_tothread(state, 1) == state)) {
        lua_pushnumber(state, lua_tonumber(state, what) + 1);  // one level more, for this function
        lua_replace(state, what);
    }
    CallOwn(state);
    if (lua_istable(state, -1)) {
        lua_pushnil(state);
        lua_setfield(state, -2, "func");
    }
    return 1;
}

// Replaces `coroutine.resume`. Checks the program's stack: Lua limits the depth of calls within a coroutine, but not
// how many coroutines resume one another.
int Resume(lua_State* state) {
    if (!HasStack()) {
        lua_pushboolean(state, false);
        lua_pushliteral(state, "stack overflow: coroutines run each other without end");
        return 2;
    }
    return CallOwn(state);
}

// Makes the table BridgeTools.
void KeepBridgeTools(lua_State* state) {
    lua_newtable(state);
    // Opens the FFI library here, where scripts can't reach it. Otherwise, LuaJIT would open it for the first script that has a
    // number such as 1LL, and from then on any script could `require` the library, and call any function of the program.
    lua_pushcfunction(state, luaopen_ffi);
    lua_call(state, 0, 1);
    lua_setfield(state, -2, "ffi");
    for (const auto& [library, name] : {std::pair("math", "floor"), std::pair("_G", "loadstring"), std::pair("_G", "rawget")}) {
        lua_getglobal(state, library);
        lua_getfield(state, -1, name);
        lua_setfield(state, -3, name);
        lua_pop(state, 1);
    }
    lua_getfield(state, LUA_REGISTRYINDEX, "_PRELOAD");
    lua_getfield(state, -1, "jit.util");
    lua_call(state, 0, 1);
    lua_setfield(state, -3, "util");
    lua_pop(state, 1);
    lua_setfield(state, LUA_REGISTRYINDEX, BridgeTools);
}

lua_Alloc s_Allocate = nullptr;  // LuaJIT's own allocator

void* Allocate(void* data, void* block, std::size_t size, std::size_t wanted) {
    return wanted > LongestBlock ? nullptr : s_Allocate(data, block, size, wanted);
}

}  // namespace

void LockMetatable(lua_State* state) {
    lua_newtable(state);
    for (lua_pushnil(state); lua_next(state, -3); lua_pop(state, 1)) {
        if (!lua_isfunction(state, -1))
            continue;
        lua_pushvalue(state, -2);
        lua_pushvalue(state, -2);
        lua_rawset(state, -5);
    }
    lua_pushnil(state);
    lua_setfield(state, -2, "__gc");
    lua_setfield(state, -2, "__metatable");
}

void CloseScripts(lua_State* state) {
    void* data;
    lua_getallocf(state, &data);
    lua_setallocf(state, s_Allocate, data);  // else LuaJIT doesn't free the heap
    lua_close(state);
}

void OpenScriptLibraries(lua_State* state) {
    void* data;
    s_Allocate = lua_getallocf(state, &data);
    lua_setallocf(state, Allocate, data);
    constexpr luaL_Reg Libraries[] = {
        {"", luaopen_base},   {"package", luaopen_package}, {"table", luaopen_table}, {"string", luaopen_string}, {"math", luaopen_math},
        {"bit", luaopen_bit}, {"os", luaopen_os},           {"debug", luaopen_debug}, {"jit", luaopen_jit},
    };
    for (const auto& [name, open] : Libraries) {
        lua_pushcfunction(state, open);
        lua_pushstring(state, name);
        lua_call(state, 1, 0);
    }
    // Switches the just-in-time compiler off. It leaves out checks that it takes for needless; where it is wrong, a
    // script can write outside of its own tables. The LuaJIT that is built for this program has no compiler, but an
    // installed one may be used in its place, and opening the libraries switches that on.
    luaJIT_setmode(state, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);
    KeepBridgeTools(state);
    const struct {
        const char* Library;
        Names Kept;
    } parts[] = {
        {"os", {"clock", "date", "difftime", "time"}},
        {"debug", {"getinfo", "traceback"}},
        {"jit", {"arch", "os", "status", "version", "version_num"}},
        {"package", {"cpath", "loaded", "loaders", "path", "preload", "seeall"}},
    };
    for (const auto& [library, kept] : parts) {
        lua_getglobal(state, library);
        KeepOnly(state, kept);
    }
    // Some of the libraries have registered others, such as jit.util, which scripts could `require`.
    lua_getfield(state, LUA_REGISTRYINDEX, "_LOADED");
    KeepOnly(state, {"_G", "package", "table", "string", "math", "bit", "os", "debug", "jit", "coroutine"});
    lua_getfield(state, LUA_REGISTRYINDEX, "_PRELOAD");
    KeepOnly(state, {});

    const struct {
        const char *Library, *Name;
        lua_CFunction Instead;  // null: scripts don't have it
    } changed[] = {
        {"_G", "load", LoadText},
        {"_G", "loadstring", LoadText},
        // Makes empty userdata: ScriptBox::At would read behind it, and might find the Magic of a freed box.
        {"_G", "newproxy", nullptr},
        {"string", "gsub", Substitute},
        {"string", "dump", nullptr},
        {"debug", "getinfo", GetInfo},
        {"coroutine", "resume", Resume},
        {"coroutine", "wrap", nullptr},  // Bridge/Routines makes one that uses Resume
    };
    for (const auto& [library, name, instead] : changed) {
        lua_getglobal(state, library);
        if (instead) {
            lua_getfield(state, -1, name);
            lua_pushcclosure(state, instead, 1);
        } else {
            lua_pushnil(state);
        }
        lua_setfield(state, -2, name);
        lua_pop(state, 1);
    }
}
