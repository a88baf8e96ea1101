#include "client/scripting/LuaManager.h"

#include "engine/object/Class.h"

std::optional<std::vector<ScriptValue>> LuaManager::CallFunction(std::string_view function,
                                                                 const std::vector<ScriptValue>& arguments) {
    return Scripts::CallWith(function, arguments);
}

void LuaManager::LuaGC() {
    if (ScriptState* const state = ScriptState::Current())
        state->CollectGarbage();
}

void LuaManager::LogScriptStack(Log::Level level) {
    if (ScriptState* const state = ScriptState::Current())
        state->DoString(level == Log::Level::Error ? "Debug.LogError(debug.traceback())" : "Debug.LogWarning(debug.traceback())");
}

const Class<LuaManager> LuaManager::s_Class("VantorFramework.LuaManager", [](Builder<LuaManager>& c) {
    c.Base<Manager>();
});
