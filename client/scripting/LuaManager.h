#pragma once

#include "client/framework/Manager.h"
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

private:
    static const Class<LuaManager> s_Class;
};
