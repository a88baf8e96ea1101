#include "engine/script/ScriptLibraries.h"

#include "engine/base/Stack.h"

#include <lua.hpp>

#include <algorithm>
#include <initializer_list>
#include <string_view>
#include <utility>

namespace {

using Names = std::initializer_list<std::string_view>;

// Leaves nothing else in the table on top of the stack, and takes it from there.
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

// The library's function that one of these stands for, with the same arguments.
int CallOwn(lua_State* state) {
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_insert(state, 1);
    lua_call(state, lua_gettop(state) - 1, LUA_MULTRET);
    return lua_gettop(state);
}

// `load` and `loadstring`: source text only, since compiled chunks run unchecked. What gives the text may load another one.
int LoadText(lua_State* state) {
    if (!HasStack())
        return luaL_error(state, "stack overflow");
    lua_settop(state, 4);
    lua_pushliteral(state, "t");
    lua_replace(state, 3);
    return CallOwn(state);
}

// `string.gsub`, which has a large buffer on the program's stack while it calls a script's function.
int Substitute(lua_State* state) {
    if (!HasStack())
        return luaL_error(state, "stack overflow");
    return CallOwn(state);
}

// `debug.getinfo` without the function itself, since those of the bridge trust whoever calls them.
int GetInfo(lua_State* state) {
    const int what = lua_isthread(state, 1) ? 2 : 1;
    if (lua_type(state, what) == LUA_TNUMBER && (what == 1 || lua_tothread(state, 1) == state)) {
        lua_pushnumber(state, lua_tonumber(state, what) + 1);  // this function stands between
        lua_replace(state, what);
    }
    CallOwn(state);
    if (lua_istable(state, -1)) {
        lua_pushnil(state);
        lua_setfield(state, -2, "func");
    }
    return 1;
}

// `coroutine.resume`, as long as the program has stack for it: each coroutine may go as deep as a whole script.
int Resume(lua_State* state) {
    if (!HasStack()) {
        lua_pushboolean(state, false);
        lua_pushliteral(state, "stack overflow: coroutines run each other without end");
        return 2;
    }
    return CallOwn(state);
}

// What looks into functions, and functions that scripts may replace.
void KeepBridgeTools(lua_State* state) {
    lua_newtable(state);
    // Only held, since whole numbers such as 1LL need what this library has. The first script that writes one would open it, and could
    // then require it.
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

lua_Alloc s_Allocate = nullptr;  // the library's own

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
    lua_setallocf(state, s_Allocate, data);  // else its memory would stay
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
    // The library that lies beside the programs has no compiler; in the installed one, opening these switches it on. What it makes of
    // scripts may reach memory that isn't theirs: it leaves out checks that it takes for needless, and some aren't.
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
    // What some of them have beside themselves can be required.
    lua_getfield(state, LUA_REGISTRYINDEX, "_LOADED");
    KeepOnly(state, {"_G", "package", "table", "string", "math", "bit", "os", "debug", "jit", "coroutine"});
    lua_getfield(state, LUA_REGISTRYINDEX, "_PRELOAD");
    KeepOnly(state, {});

    const struct {
        const char *Library, *Name;
        lua_CFunction Instead;  // none: scripts don't have it
    } changed[] = {
        {"_G", "load", LoadText},
        {"_G", "loadstring", LoadText},
        {"_G", "newproxy", nullptr},  // its userdata have no memory: what stood there before would be read
        {"string", "gsub", Substitute},
        {"string", "dump", nullptr},
        {"debug", "getinfo", GetInfo},
        {"coroutine", "resume", Resume},
        {"coroutine", "wrap", nullptr},  // the base scripts make it of the others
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
