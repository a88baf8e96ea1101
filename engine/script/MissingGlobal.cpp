#include "engine/script/MissingGlobal.h"

#include "engine/base/Nearest.h"
#include "engine/script/ErrorHints.h"
#include "engine/script/ScriptLibraries.h"

#include <lua.hpp>

#include <string>
#include <vector>

namespace {

// Returns the name of the first global variable that this line of the function reads, and that is nil. Finds it in the
// bytecode, since a value doesn't know its variable. Calls no global functions: a hostile script may have replaced
// them, and must not get values out of bytecode.
constexpr std::string_view FindInLine = R"lua(
local tools, globals, caller, line = ...
local util, floor = tools.util, tools.floor
local readsGlobal = util.funcbc(tools.loadstring 'return x', 1) % 256
for at = 1, 1 / 0 do
    local code = util.funcbc(caller, at)
    if not code then return end
    if code % 256 == readsGlobal and util.funcinfo(caller, at).currentline == line then
        local name = util.funck(caller, -1 - floor(code / 65536) % 65536)
        if tools.rawget(globals, name) == nil then return name end
    end
end
)lua";

// Pushes the script function that is running, and returns its present line; 0 when there is none.
int PushCaller(lua_State* state) {
    lua_Debug call;
    for (int level = 1; lua_getstack(state, level, &call); ++level) {
        lua_getinfo(state, "Sl", &call);
        if (*call.source == '=')
            continue;  // a native function, or Lua code from one of our .cpp files
        lua_getinfo(state, "f", &call);
        return call.currentline;
    }
    return 0;
}

std::vector<std::string_view> GlobalNames(lua_State* state) {
    std::vector<std::string_view> names;
    for (lua_pushnil(state); lua_next(state, LUA_GLOBALSINDEX); lua_pop(state, 1))
        if (lua_type(state, -2) == LUA_TSTRING)
            names.emplace_back(lua_tostring(state, -2));
    return names;
}

}  // namespace

void MissingGlobal::Explain(lua_State* state, std::string_view error) {
    const int bottom = lua_gettop(state);
    if (const int line = lua_checkstack(state, 10) ? PushCaller(state) : 0) {
        luaL_loadbuffer(state, FindInLine.data(), FindInLine.size(), "=find");
        lua_getfield(state, LUA_REGISTRYINDEX, BridgeTools);
        lua_pushvalue(state, LUA_GLOBALSINDEX);
        lua_pushvalue(state, bottom + 1);
        lua_pushinteger(state, line);
        if (lua_pcall(state, 4, 1, 0) == 0 && lua_isstring(state, -1)) {
            const std::string name = lua_tostring(state, -1);
            ErrorHints::Because(std::string(error), "There is no variable " + name + DidYouMeanVariable(name, GlobalNames(state)));
        }
    }
    lua_settop(state, bottom);
}
