#include "engine/base/Json.h"
#include "engine/base/NativeLibrary.h"
#include "engine/script/Convert.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptProtobuf.h"
#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include <array>
#include <cmath>
#include <utility>

// The native modules that scripts require by name. Those from packages are opened when they are asked for.

namespace {

struct Module {
    std::string_view Name;
    const char* Library;  // none: part of this program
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

// A socket could otherwise take over any file that the program has open.
void ForbidOtherFiles(lua_State* state) {
    for (const char* kind : {"tcp{master}", "tcp{client}", "tcp{server}", "udp{connected}", "udp{unconnected}"}) {
        luaL_getmetatable(state, kind);
        lua_getfield(state, -1, "__index");
        lua_pushnil(state);
        lua_setfield(state, -2, "setfd");
        lua_pop(state, 2);
    }
}

// The same text, or one that the module can read.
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

// Scripts read what servers say as Json does.
void ReadHalfCharacters(lua_State* state, std::string_view module) {
    constexpr std::string_view chunk =
        "local module, whole = ... local decode = module.decode\n"
        "function module.decode(text, ...) return decode(whole(text), ...) end";
    if (luaL_loadbuffer(state, chunk.data(), chunk.size(), "=cjson") != 0)
        lua_error(state);
    lua_getfield(state, LUA_REGISTRYINDEX, "_LOADED");
    Bind::PushText(state, module);
    lua_rawget(state, -2);
    lua_remove(state, -2);
    lua_pushcfunction(state, WithoutHalves);
    lua_call(state, 2, 0);
}

// In bytes, of the pattern that lpeg makes of this value: each letter, or any one of so many, takes two parts of eight.
double PatternSize(lua_State* state, int index) {
    const int type = lua_type(state, index);
    if (type == LUA_TNUMBER)
        return 16 * std::abs(lua_tonumber(state, index));
    if (type != LUA_TTABLE)
        return static_cast<double>(lua_objlen(state, index)) * (type == LUA_TSTRING ? 16 : 1);
    luaL_checkstack(state, 3, "pattern");
    double size = 0;
    for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1))
        size += PatternSize(state, lua_gettop(state));
    return size;
}

// Arguments: how many patterns the function takes, 0 for one and how often it comes; then its own.
int CheckPatterns(lua_State* state) {
    constexpr double Largest = 1 << 20;
    const lua_Integer patterns = lua_tointeger(state, 1);
    double size = PatternSize(state, 2);
    if (patterns == 2)
        size += PatternSize(state, 3);
    else if (patterns == 0)
        size = (size + 32) * (std::abs(lua_tonumber(state, 3)) + 1);
    if (size <= Largest && HasStack())
        return 0;
    luaL_where(state, 2);
    lua_pushstring(state, size <= Largest ? "stack overflow" : "pattern too large");
    lua_concat(state, 2);
    return lua_error(state);
}

// lpeg counts a pattern's parts in an int, and goes through them by calling itself, however many there are.
void LimitPatterns(lua_State* state) {
    constexpr std::string_view chunk =
        "local check, patterns, call = ... return function(...) check(patterns, ...) return call(...) end";
    constexpr std::pair<const char*, int> functions[] = {
        {"P", 1},     {"B", 1},     {"C", 1},     {"Cf", 1},    {"Cg", 1},    {"Cmt", 1},   {"Cs", 1},    {"Ct", 1},
        {"match", 1}, {"__add", 2}, {"__sub", 2}, {"__mul", 2}, {"__len", 1}, {"__unm", 1}, {"__div", 1}, {"__pow", 0}};
    luaL_getmetatable(state, "lpeg-pattern");
    lua_getfield(state, -1, "__index");  // the module itself
    for (const auto& [name, patterns] : functions) {
        const int table = lua_gettop(state) - (*name == '_');
        if (luaL_loadbuffer(state, chunk.data(), chunk.size(), "=lpeg") != 0)
            lua_error(state);
        lua_pushcfunction(state, CheckPatterns);
        lua_pushinteger(state, patterns);
        lua_getfield(state, table, name);
        lua_call(state, 3, 1);
        lua_setfield(state, table, name);
    }
    lua_pop(state, 2);
}

// Those of the modules' values stand in the registry by name.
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
    if (name == "socket.core")
        Protected(ForbidOtherFiles);
    if (name.starts_with("cjson"))
        Protected([name](lua_State* state) { ReadHalfCharacters(state, name); });
    if (name == "lpeg")
        Protected(LimitPatterns);
    Protected(LockMetatables);
}
