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

    // The state that scripts run in now; none before the first and after a close.
    static ScriptState* Current();

    // Native modules: "pb", "protobuf.c", "lpeg", "bit", "socket.core", "cjson", "cjson.safe". Scripts then require
    // them by the same name. An opening function of one's own can be given instead.
    using Opener = int (*)(lua_State*);
    void OpenModule(std::string_view name);
    void OpenModule(std::string_view name, Opener open);
    // The table that `require` looks at first.
    ScriptTable LoadedModules();

    // Everything that the class descriptions say of scripts.
    void RegisterClasses();
    // The wait functions, run as routines of this component.
    void RegisterWaits(Behaviour& host);
    void AddSearchPath(std::string path);
    // Loads the bridge's own base scripts, through the file loader like all others.
    void Start();

    void DoFile(std::string_view name);
    void DoString(std::string_view text, std::string_view chunkName = "LuaState");
    // What the module returned. Dots in its name become "/" before the file loader is asked.
    ScriptValue Require(std::string_view module);

    ScriptTable Globals();
    // By global path, "Game.OnInitOK". Nil when there is none.
    ScriptValue Find(std::string_view path);

    void CollectGarbage();

    // For callers and references it is closed at once; inside a running script call the scripts end when the outermost
    // call has returned.
    void Close();
    bool IsOpen() const;

private:
    // Native code that uses the state's own interface, with errors as ScriptError.
    void Protected(const std::function<void(lua_State*)>& code);
    void AdoptValues();

    ScriptCore* m_Core;
};

// Calls from native code by global path: "Game.OnInitOK", "Module.function". Without a state or such a function nothing
// happens; an error is logged. Either way there are no results then.
namespace Scripts {

std::optional<std::vector<ScriptValue>> CallWith(std::string_view function, const std::vector<ScriptValue>& arguments);

template <class... A>
std::optional<std::vector<ScriptValue>> Call(std::string_view function, const A&... arguments) {
    return CallWith(function, {ScriptValue(arguments)...});
}
// Where a yes or no is expected: the first result counts, none is no.
template <class... A> bool Ask(std::string_view function, const A&... arguments) {
    const auto results = CallWith(function, {ScriptValue(arguments)...});
    return results && !results->empty() && results->front() == ScriptValue(true);
}

}  // namespace Scripts
