#pragma once

#include "client/framework/Manager.h"
#include "engine/log/Log.h"
#include "engine/script/ScriptState.h"

#include <optional>
#include <string_view>
#include <vector>

// The facade's way to the game's scripts.
class LuaManager final : public Manager {
public:
    // By global path, "Game.OnInitOK". Without scripts or such a function nothing happens; an error is logged. Either way
    // there are no results then.
    std::optional<std::vector<ScriptValue>> CallFunction(std::string_view function,
                                                         const std::vector<ScriptValue>& arguments = {});
    void LuaGC();
    // Where the scripts are now, for an error that one of their calls made. Nothing without scripts.
    static void LogScriptStack(Log::Level level);

private:
    static const Class<LuaManager> s_Class;
};
