#include "engine/base/Json.h"
#include "engine/base/NativeLibrary.h"
#include "engine/script/Convert.h"
#include "engine/script/ScriptProtobuf.h"
#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include <array>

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
}
