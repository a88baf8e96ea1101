#include "engine/script/ScriptLibraries.h"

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

// `load` and `loadstring`: source text only, since compiled chunks run unchecked.
int LoadText(lua_State* state) {
    lua_settop(state, 4);
    lua_pushliteral(state, "t");
    lua_replace(state, 3);
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_insert(state, 1);
    lua_call(state, 4, LUA_MULTRET);
    return lua_gettop(state);
}

void KeepBridgeTools(lua_State* state) {
    lua_newtable(state);
    // Loaded in any case: else the first script that writes 1LL would do so, and could then require it.
    lua_pushcfunction(state, luaopen_ffi);
    lua_call(state, 0, 1);
    lua_setfield(state, -2, "ffi");
    for (const auto& [library, name] : {std::pair("jit", "attach"), std::pair("debug", "setupvalue"), std::pair("debug", "upvaluejoin")}) {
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

}  // namespace

void OpenScriptLibraries(lua_State* state) {
    constexpr luaL_Reg Libraries[] =
        {
            {"", luaopen_base},         {"package", luaopen_package}, {"table", luaopen_table},
            {"string", luaopen_string}, {"math", luaopen_math},       {"bit", luaopen_bit},
            {"os", luaopen_os},         {"debug", luaopen_debug},     {"jit", luaopen_jit},  // also switches the compiler on
        };
    for (const auto& [name, open] : Libraries) {
        lua_pushcfunction(state, open);
        lua_pushstring(state, name);
        lua_call(state, 1, 0);
    }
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

    lua_getglobal(state, "string");
    lua_pushnil(state);
    lua_setfield(state, -2, "dump");
    lua_pop(state, 1);
    for (const char* name : {"load", "loadstring"}) {
        lua_getglobal(state, name);
        lua_pushcclosure(state, LoadText, 1);
        lua_setglobal(state, name);
    }
}
