#pragma once

#include "engine/log/ScriptError.h"
#include "engine/script/ScriptReference.h"
#include "engine/script/ScriptValue.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Behaviour;

// The one state in which the game's scripts live. Made, started and closed by its owner:
//
//     auto state = std::make_unique<ScriptState>();
//     state->OpenModule("cjson");
//     state->RegisterClasses();
//     state->AddSearchPath("lua");
//     state->Start();
//     state->DoFile("Main.lua");
//
// Errors of the scripts come out as ScriptError.
class ScriptState {
public:
    ScriptState();
    ~ScriptState();  // closes
    ScriptState(const ScriptState&) = delete;
    ScriptState& operator=(const ScriptState&) = delete;

    // The open state; null when there is none.
    static ScriptState* Current();

    // Opens a native module: "pb", "protobuf.c", "lpeg", "bit", "socket.core", "cjson" or "cjson.safe". Scripts can then
    // `require` it by the same name. For any other module, `open` is its luaopen function.
    using Opener = int (*)(lua_State*);
    void OpenModule(std::string_view name);
    void OpenModule(std::string_view name, Opener open);
    // Returns `package.loaded`: the table in which `require` looks first.
    ScriptTable LoadedModules();

    // Makes all registered classes and enumerations available to scripts, as global tables.
    void RegisterClasses();
    // Sets the component whose routines do the waiting for scripts (WaitForSeconds and the like).
    void RegisterWaits(Behaviour& host);
    void AddSearchPath(std::string path);
    // Runs the base scripts (engine/script/lua/Bridge). Like all others, they come through the ScriptLoader.
    void Start();

    void DoFile(std::string_view name);
    void DoString(std::string_view text, std::string_view chunkName = "LuaState");
    // Returns what the scripts' `require` returns. Dots in the module's name become "/" before the ScriptLoader is asked.
    ScriptValue Require(std::string_view module);

    ScriptTable Globals();
    // Returns the value at a global path, such as "Game.OnInitOK"; nil when there is none.
    ScriptValue Find(std::string_view path);

    void CollectGarbage();

    // Native code finds the state closed at once. If scripts are running, they go on, and the Lua state is freed when
    // the outermost call into it has returned.
    void Close();
    bool IsOpen() const;

private:
    // Runs code that uses the Lua API. Lua errors in it are thrown as ScriptError.
    void Protected(const std::function<void(lua_State*)>& code);
    void AdoptValues();

    ScriptCore* m_Core;
};

namespace Scripts {

// Calls a function of the scripts by its global path, such as "Game.OnInitOK". Returns std::nullopt when there is no
// open state or no such function, and when the function fails, which is logged.
std::optional<std::vector<ScriptValue>> CallWith(std::string_view function, const std::vector<ScriptValue>& arguments);

template <class... A>
std::optional<std::vector<ScriptValue>> Call(std::string_view function, const A&... arguments) {
    return CallWith(function, {ScriptValue(arguments)...});
}
// Like Call, but returns whether the function's first result is true. False when the function is missing or fails.
template <class... A> bool Ask(std::string_view function, const A&... arguments) {
    const auto results = CallWith(function, {ScriptValue(arguments)...});
    return results && !results->empty() && results->front() == ScriptValue(true);
}

}  // namespace Scripts
