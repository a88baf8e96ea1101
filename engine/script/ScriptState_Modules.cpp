#include "engine/base/Json.h"
#include "engine/base/NativeLibrary.h"
#include "engine/base/Stack.h"
#include "engine/script/Convert.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptProtobuf.h"
#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>
#include <utility>

// The native modules that scripts can require. Those with a library of their own are loaded when OpenModule asks for them.

namespace {

struct Module {
    std::string_view Name;
    const char* Library;  // null: part of this program
    const char* Function;
    lua_CFunction Open = nullptr;
};

constexpr std::array<Module, 7> Modules{{
    {"pb", nullptr, nullptr, OpenProtobuf},
    {"protobuf.c", nullptr, nullptr, OpenProtobuf},
    {"bit", nullptr, nullptr, luaopen_bit},
    {"lpeg", "liblua5.1-lpeg.so.2", "luaopen_lpeg"},
    {"socket.core", "liblua5.1-socket.so.2", "luaopen_socket_core"},
    {"cjson", "liblua5.1-cjson.so.0", "luaopen_cjson"},
    {"cjson.safe", "liblua5.1-cjson.so.0", "luaopen_cjson_safe"},
}};

// Runs a chunk that changes a module, before any script has it.
void Change(lua_State* state, std::string_view module, std::string_view chunk, std::initializer_list<lua_CFunction> helpers) {
    if (luaL_loadbuffer(state, chunk.data(), chunk.size(), "=module") != 0)
        lua_error(state);
    lua_getfield(state, LUA_REGISTRYINDEX, "_LOADED");
    Bind::PushText(state, module);
    lua_rawget(state, -2);
    lua_remove(state, -2);
    for (const lua_CFunction helper : helpers)
        lua_pushcfunction(state, helper);
    Bind::PushText(state, module);
    lua_call(state, 2 + static_cast<int>(helpers.size()), 0);
}

// Removes `setfd`. With it, a script could make a socket of any file descriptor, and so read and write what the program has open.
void ForbidOtherFiles(lua_State* state) {
    for (const char* kind : {"tcp{master}", "tcp{client}", "tcp{server}", "udp{connected}", "udp{unconnected}"}) {
        luaL_getmetatable(state, kind);
        lua_getfield(state, -1, "__index");
        lua_pushnil(state);
        lua_setfield(state, -2, "setfd");
        lua_pop(state, 2);
    }
}

// Raises an error with the line in which a script has called the module. Level 1 would be the wrapper from one of the
// chunks below.
int Fail(lua_State* state, const char* text) {
    luaL_where(state, 2);
    lua_pushstring(state, text);
    lua_concat(state, 2);
    return lua_error(state);
}

// Returns a copy of a list of sockets, or raises an error if anything else is in it. `select` takes any table with a
// function `getfd`, and uses the number that it returns as a place in an fd_set: a script could write outside of that.
// `select` gets the copy, since metamethods of the list could return something else.
int OnlySockets(lua_State* state) {
    lua_settop(state, 1);
    if (!lua_istable(state, 1))
        return 1;
    lua_newtable(state);
    for (int i = 1;; ++i) {
        lua_rawgeti(state, 1, i);
        if (lua_isnil(state, -1)) {
            lua_settop(state, 2);
            return 1;
        }
        if (!lua_isuserdata(state, -1) || !luaL_getmetafield(state, -1, "select{able}"))
            return Fail(state, "only sockets can be selected");
        lua_pop(state, 1);
        lua_rawseti(state, 2, i);
    }
}

// Limits `select`, see OnlySockets, and `skip`: with a negative count, the original returns more values than it was
// given, and so lets scripts read what native code has on the Lua stack.
constexpr std::string_view LimitSockets = R"lua(
local sockets, only = ...
local choose, select = select, sockets.select
function sockets.select(receiving, sending, seconds) return select(only(receiving), only(sending), seconds) end
function sockets.skip(count, ...) return choose(count + 1, ...) end
)lua";

// Returns the JSON text without escapes of single surrogates, which the module can't read: see Json::WithoutHalves.
int WithoutHalves(lua_State* state) {
    std::size_t length = 0;
    const char* const text = lua_type(state, 1) == LUA_TSTRING ? lua_tolstring(state, 1, &length) : nullptr;
    const std::string_view json(text ? text : "", length);
    if (json.find("\\ud") != json.npos || json.find("\\uD") != json.npos)
        Bind::PushText(state, Json::WithoutHalves(json));
    else
        lua_settop(state, 1);
    return 1;
}

// In bytes. More than the longest string needs, with six bytes for each letter, and half of what an int can count.
constexpr double LargestJson = 8.0 * LongestBlock;

// Returns how many bytes of JSON the module makes of this value at most. It writes a table with gaps as a list with
// nulls in it, if the gaps are small: `ratio` and `few` are its settings for that.
double JsonSize(lua_State* state, int index, double ratio, double few) {
    const int type = lua_type(state, index);
    if (type != LUA_TTABLE)
        return type == LUA_TSTRING ? 6.0 * static_cast<double>(lua_objlen(state, index)) + 3 : 30;
    if (!lua_checkstack(state, 3))
        return HUGE_VAL;  // too deep: a table may contain itself
    double size = 3, count = 0, last = 0;
    for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1)) {
        const int value = lua_gettop(state);
        if (lua_type(state, value - 1) == LUA_TNUMBER)
            last = std::max(last, lua_tonumber(state, value - 1));
        ++count;
        size += JsonSize(state, value - 1, ratio, few) + JsonSize(state, value, ratio, few);
        if (size > LargestJson)
            return size;
    }
    return size + (ratio == 0 || last <= std::max(ratio * count, few) ? 5 * last : 0);
}

// Returns why the first argument can't become JSON, or nothing. The others are the module's settings for tables with gaps.
int JsonProblem(lua_State* state) {
    if (JsonSize(state, 1, lua_tonumber(state, 3), lua_tonumber(state, 4)) <= LargestJson)
        return 0;
    lua_pushliteral(state, "too large or too deep for JSON");
    return 1;
}

// Makes `decode` accept escapes of single surrogates, as the class Json does, and limits `encode`. The module counts the
// bytes that it writes in an int, and ends the program when that overflows: so a script could end the game with a large table.
constexpr std::string_view LimitJson = R"lua(
local json, whole, problem, name = ...
local error, isSafe = error, name == 'cjson.safe'
local function limit(json)
    local decode, encode, new, gaps = json.decode, json.encode, json.new, json.encode_sparse_array
    function json.decode(text, ...) return decode(whole(text), ...) end
    function json.encode(value, ...)
        local why = problem(value, gaps())
        if not why then return encode(value, ...) end
        if isSafe then return nil, why end
        error(why, 2)
    end
    function json.new() return limit(new()) end
    -- A buffer that the module keeps is freed when these functions are garbage. Scripts may still find and call them then, in a
    -- table with weak keys: so it keeps none.
    json.encode_keep_buffer(false)
    function json.encode_keep_buffer() return false end
    return json
end
limit(json)
)lua";

constexpr double LargestPattern = 1 << 20;

// Estimates how many bytes lpeg needs for a pattern of this value: 16 for each letter of a string, and 16 * n for a
// number n, which matches any n letters.
double PatternSize(lua_State* state, int index) {
    const int type = lua_type(state, index);
    if (type == LUA_TNUMBER)
        return 16 * std::abs(lua_tonumber(state, index));
    if (type != LUA_TTABLE)
        return static_cast<double>(lua_objlen(state, index)) * (type == LUA_TSTRING ? 16 : 1);
    luaL_checkstack(state, 3, "pattern");
    if (luaL_getmetafield(state, index, "__index")) {  // lpeg may read the first rule through it, and would get one that wasn't measured
        lua_pop(state, 1);
        return HUGE_VAL;
    }
    double size = 1;
    for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1))
        if ((size += PatternSize(state, lua_gettop(state))) > LargestPattern)
            return size;  // a table that contains another one twice, which contains another one twice ... would take for ever
    // Grammars have to be smaller than other patterns: where rules begin with rules, lpeg follows up to 250 of them
    // recursively, which could overflow the program's stack.
    return 32 * size;
}

// Raises an error when a function of lpeg would make too large a pattern, or when the program's stack is nearly full.
// The first argument says what the function takes: 1 or 2 patterns, or 0 for a pattern and how often it is repeated.
// Its own arguments follow.
int CheckPatterns(lua_State* state) {
    const lua_Integer patterns = lua_tointeger(state, 1);
    double size = PatternSize(state, 2);
    if (patterns == 2)
        size += PatternSize(state, 3);
    else if (patterns == 0)
        size = (size + 32) * (std::abs(lua_tonumber(state, 3)) + 1);
    if (!(size <= LargestPattern))
        return Fail(state, "pattern too large");
    return HasStack() ? 0 : Fail(state, "stack overflow");
}

int s_Matches = 0;  // under way

// Calls the first argument with the others.
int Match(lua_State* state) {
    const struct Count {
        Count() { ++s_Matches; }
        ~Count() { --s_Matches; }
    } count;
    lua_call(state, lua_gettop(state) - 1, LUA_MULTRET);
    return lua_gettop(state);
}
int IsMatching(lua_State* state) {
    lua_pushboolean(state, s_Matches > 0);
    return 1;
}

// Wraps the functions of lpeg with which a script could crash the program:
// - Large patterns. lpeg counts their parts in an int, and walks through them recursively, which overflows the stack.
// - Deeply nested matches, which overflow the stack, too: setmaxstack gets a limit.
// - ptree and pcode, which print patterns for lpeg's developers and check no sizes at all. They are removed.
// - `#p`, when a function in p returns values. `-(-p)` matches the same, and drops them.
constexpr std::string_view LimitPatterns = R"lua(
local lpeg, check, run, isMatching = ...
local operators, new, type = getmetatable(lpeg.P(1)), lpeg.P, type
local times, free, match = operators.__mul, operators.__gc, lpeg.match

-- Scripts may still find a garbage pattern in a table with weak keys, and be matching with it when it is collected. So patterns
-- that are collected during a match are never freed.
function operators.__gc(pattern) if not isMatching() then free(pattern) end end
function lpeg.match(...) return run(match, ...) end

-- Behind a grammar that is repeated within another one, lpeg doesn't notice left recursion, and overflows the program's stack. It
-- does notice when `always`, which matches everywhere, follows the inner grammar.
local always = -new(false)
local function whole(pattern) return type(pattern) == 'table' and times(new(pattern), always) or pattern end

for name, patterns in pairs {
    P = 1, B = 1, C = 1, Cf = 1, Cg = 1, Cmt = 1, Cs = 1, Ct = 1, match = 1,
    __add = 2, __sub = 2, __mul = 2, __unm = 1, __div = 1, __pow = 0,
} do
    local home = operators[name] and operators or lpeg
    local call = home[name]
    home[name] = function(a, b, ...)
        check(patterns, a, b, ...)
        return call(whole(a), patterns == 2 and whole(b) or b, ...)
    end
end
function operators.__len(pattern) return -(-pattern) end
local setDepth, deepest = lpeg.setmaxstack, 100000
function lpeg.setmaxstack(depth) setDepth(depth < deepest and depth or deepest) end
lpeg.ptree, lpeg.pcode = nil, nil
)lua";

// Locks the metatables of the modules' userdata, which are in the registry by name: see LockMetatable.
void LockMetatables(lua_State* state) {
    for (lua_pushnil(state); lua_next(state, LUA_REGISTRYINDEX); lua_pop(state, 1)) {
        if (lua_type(state, -2) != LUA_TSTRING || !lua_istable(state, -1))
            continue;
        lua_getfield(state, -1, "__gc");
        lua_getfield(state, -2, "__metatable");
        const bool isOpen = !lua_isnil(state, -2) && lua_isnil(state, -1);
        lua_pop(state, 2);
        if (isOpen)
            LockMetatable(state);
    }
}

ScriptState::Opener OpenerOf(std::string_view name) {
    for (const Module& module : Modules) {
        if (module.Name != name)
            continue;
        if (module.Open)
            return module.Open;
        try {
            return NativeLibrary::Find<int(lua_State*)>(module.Library, module.Function);
        } catch (const std::exception& error) {
            throw ScriptError("The script module " + std::string(name) + " can't be opened: " + error.what());
        }
    }
    throw ScriptError("There is no native script module " + std::string(name) + ".");
}

}  // namespace

void ScriptState::OpenModule(std::string_view name) {
    OpenModule(name, OpenerOf(name));
    const auto change = [&](std::string_view chunk, std::initializer_list<lua_CFunction> helpers) {
        Protected([&](lua_State* state) { Change(state, name, chunk, helpers); });
    };
    if (name == "socket.core") {
        Protected(ForbidOtherFiles);
        change(LimitSockets, {OnlySockets});
    }
    if (name.starts_with("cjson"))
        change(LimitJson, {WithoutHalves, JsonProblem});
    if (name == "lpeg")
        change(LimitPatterns, {CheckPatterns, Match, IsMatching});
    Protected(LockMetatables);
}
