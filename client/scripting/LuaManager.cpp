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

const Class<LuaManager> LuaManager::s_Class("VantorFramework.LuaManager", [](Builder<LuaManager>& c) {
    c.Base<Manager>();
});
