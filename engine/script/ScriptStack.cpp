/*
 * Builds the trace text on the running thread's own Lua stack.
 */
#include "engine/script/ScriptStack.h"

#include "engine/script/ScriptCore.h"

#include <lua.hpp>

std::string ScriptStack() {
    lua_State* const state = ScriptCore::Active ? ScriptCore::Active->Thread : nullptr;
    if (!state || !lua_checkstack(state, 40))
        return "";
    luaL_traceback(state, state, nullptr, 0);
    // Copied before the pop, after which Lua may free the text.
    std::string stack = lua_tostring(state, -1);
    lua_pop(state, 1);
    return stack;
}
