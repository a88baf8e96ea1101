/*
 * Finds the global variables that scripts use by running a small Lua program over their compiled
 * functions, all in one Lua state. The constructor prepares that program and two tables: the known
 * names, and the first place of each name. Know and Read fill the tables, and Unknown lists the
 * names that have a place but aren't known. Since names are compared only then, a script may use a
 * variable that a later one sets, but Unknown has to come after all calls of Know and Read.
 */
#include "tools/omni-pack/ScriptNames.h"

#include "engine/base/Nearest.h"
#include "engine/script/ScriptLibraries.h"

#include <new>

#include <luajit-2.1/lua.hpp>

namespace {

// Returns the function that notes which global variables a script reads and sets. Only the bytecode tells which names are global.
constexpr std::string_view Look = R"lua(
local util, known, places = ...
local function opcode(text, at) return bit.band(util.funcbc(loadstring(text), at), 255) end
local reads, sets = opcode('return x', 1), opcode('x = 1', 2)

local function constants(code)
    local at = 0
    return function()
        at = at - 1
        return util.funck(code, at)
    end
end

local function look(code, path, texts)
    for at = 1, math.huge do
        local step = util.funcbc(code, at)
        if not step then break end
        local kind = bit.band(step, 255)
        if kind == reads or kind == sets then
            local name = util.funck(code, -1 - bit.rshift(step, 16))
            if kind == sets then known[name] = true end
            texts.hasAll = texts.hasAll or name == '_G'
            places[name] = places[name] or path .. ':' .. util.funcinfo(code, at).currentline
        end
    end
    for constant in constants(code) do
        if type(constant) == 'string' then
            texts[#texts + 1] = constant
        elseif type(constant) == 'table' then
            for _, text in pairs(constant) do texts[#texts + 1] = text end
        elseif type(constant) == 'proto' then
            look(constant, path, texts)
        end
    end
end

return function(code, path)
    local texts = {}
    look(code, path, texts)
    if not texts.hasAll then return end
    for _, text in ipairs(texts) do known[tostring(text)] = true end  -- _G[name] = ... may set a variable by any text in the script
end
)lua";

// The constructor pushes these three in this order, and each method leaves just them on the stack
// when it returns.
constexpr int Known = 1, Places = 2, Function = 3;  // stack indices

}  // namespace

ScriptNames::ScriptNames() : m_Lua(luaL_newstate()) {
    if (!m_Lua)
        throw std::bad_alloc();
    // This has to come before the loop below, which takes the globals that exist by then as known.
    OpenScriptLibraries(m_Lua);
    lua_settop(m_Lua, 0);
    lua_newtable(m_Lua);
    lua_newtable(m_Lua);
    for (lua_pushnil(m_Lua); lua_next(m_Lua, LUA_GLOBALSINDEX); lua_pop(m_Lua, 1)) {
        // lua_rawset takes its key off the stack, but lua_next needs the key to go on, so a copy
        // is stored.
        lua_pushvalue(m_Lua, -2);
        lua_pushboolean(m_Lua, true);
        lua_rawset(m_Lua, Known);
    }
    luaL_loadbuffer(m_Lua, Look.data(), Look.size(), "=look");
    // The table from the registry is only needed for its field util, which then replaces it: the
    // call gets util, known and places, and leaves its result at the index Function.
    lua_getfield(m_Lua, LUA_REGISTRYINDEX, BridgeTools);
    lua_getfield(m_Lua, -1, "util");
    lua_replace(m_Lua, -2);
    lua_pushvalue(m_Lua, Known);
    lua_pushvalue(m_Lua, Places);
    lua_call(m_Lua, 3, 1);
}

ScriptNames::~ScriptNames() { lua_close(m_Lua); }

void ScriptNames::Know(const std::string& name) {
    lua_pushboolean(m_Lua, true);
    lua_setfield(m_Lua, Known, name.c_str());
}

void ScriptNames::Read(const std::string& path, std::string_view script) {
    lua_pushvalue(m_Lua, Function);
    // Mode "t" refuses bytecode. A script that doesn't compile adds no names, and lua_settop
    // removes its error message.
    if (luaL_loadbufferx(m_Lua, script.data(), script.size(), "=script", "t") == 0) {
        lua_pushlstring(m_Lua, path.data(), path.size());
        lua_call(m_Lua, 2, 0);
    }
    lua_settop(m_Lua, Function);
}

std::vector<std::string> ScriptNames::Unknown() const {
    std::vector<std::string_view> known;
    // lua_tostring would change a number key in place and confuse lua_next, which is why Look puts
    // a script's texts through tostring first.
    for (lua_pushnil(m_Lua); lua_next(m_Lua, Known); lua_pop(m_Lua, 1))
        known.emplace_back(lua_tostring(m_Lua, -2));
    std::vector<std::string> unknown;
    for (lua_pushnil(m_Lua); lua_next(m_Lua, Places); lua_pop(m_Lua, 1)) {
        lua_pushvalue(m_Lua, -2);
        lua_rawget(m_Lua, Known);
        const bool isKnown = lua_toboolean(m_Lua, -1);
        // With the result of the lookup gone, the name is at -2 and its place at -1 again.
        lua_pop(m_Lua, 1);
        const std::string name = lua_tostring(m_Lua, -2), place = lua_tostring(m_Lua, -1);
        if (!isKnown)
            unknown.push_back(place + ": there is no variable " + name + DidYouMeanVariable(name, known));
    }
    return unknown;
}
