#pragma once

#include <string_view>

struct lua_State;

// Scripts get nil for a global variable whose name is misspelt, and an error from what they do with it, which doesn't name it.
namespace MissingGlobal {

// Looks for such a variable in the line of the script that is calling native code now, and notes it as the reason for this error.
void Explain(lua_State* state, std::string_view error);

}  // namespace MissingGlobal
