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

// Owns the game's scripts: starts and ends them, and is everybody's way to them. A script may end them too, or start them
// anew: then its own call still returns.
class LuaManager final : public Manager {
public:
    static LuaManager* Instance();  // none before the start

    // Begins with the flags that say what this client can do, then runs "Main.lua" and its function Main. From the next frame
    // on, the scripts have their beats. Earlier ones end. An error comes out; then there are no beats.
    void InitStart();
    void Close();

    // Throw a ScriptError for errors of the scripts, and when none have been started.
    void DoFile(std::string_view file);
    void Require(std::string_view module);
    void DoString(std::string_view text);  // but this one does nothing then

    // By global path, "Game.OnInitOK". Without scripts or such a function nothing happens; an error is logged. Either way
    // there are no results then.
    std::optional<std::vector<ScriptValue>> CallFunction(std::string_view function, const std::vector<ScriptValue>& arguments = {});
    void LuaGC();

    // Between the two it is counted what the scripts do; then it is logged.
    void AttachProfiler();
    void DetachProfiler();

    void OnDestroyed() override;

private:
    static const Class<LuaManager> s_Class;

    std::shared_ptr<ScriptState> State() const;

    std::unique_ptr<LuaLoader> m_Loader;
    std::shared_ptr<ScriptState> m_State;  // none: not started
    Ref<ScriptBeat> m_Beat;
    ScriptTable m_Profiler;
};
