#pragma once

#include "client/framework/messages/Manager.h"
#include "engine/script/ScriptState.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class LuaLoader;
class ScriptBeat;

// Owns the game's scripts: starts and ends them, and runs files and functions of theirs. A script may call InitStart or Close, too: its
// own call still returns.
class LuaManager final : public Manager {
public:
    static LuaManager* Instance();  // null before AppFacade::StartUp has made it

    // Ends the running scripts and starts them anew: sets the global flags that tell them about this client, such as
    // GM_GAMECLIENT, then runs "Main.lua" and its function Main. From then on, ScriptBeat calls the scripts in each frame.
    // Throws when a script fails; then ScriptBeat doesn't begin.
    void InitStart();
    void Close();  // ends the scripts

    // Throws a ScriptError for an error in the file, and when no scripts have been started.
    void DoFile(std::string_view file);
    void Require(std::string_view module);  // throws as DoFile does
    void DoString(std::string_view text);   // throws as DoFile does, but does nothing when no scripts have been started

    // Calls a function by its global path, such as "Game.OnInitOK". The result is nothing when there are no scripts or no such
    // function, and after an error, which is logged.
    std::optional<std::vector<ScriptValue>> CallFunction(std::string_view function, const std::vector<ScriptValue>& arguments = {});
    void LuaGC();  // frees the memory of values that scripts don't use any more

    // AttachProfiler begins to measure what scripts do; DetachProfiler ends that and logs the result.
    void AttachProfiler();
    void DetachProfiler();  // ends the measurement of AttachProfiler, and logs the result

    void OnDestroyed() override;

private:
    static const Class<LuaManager> s_Class;

    std::shared_ptr<ScriptState> State() const;

    std::unique_ptr<LuaLoader> m_Loader;
    std::shared_ptr<ScriptState> m_State;  // null: not started
    Ref<ScriptBeat> m_Beat;
    ScriptTable m_Profiler;
};
