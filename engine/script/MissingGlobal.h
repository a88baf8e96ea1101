#pragma once

#include <string_view>

struct lua_State;

// Scripts get nil for a global variable whose name is misspelt, and an error from what they do with it, which doesn't name it.
namespace MissingGlobal {

// Notes such a variable as the reason for this error, if there is one in the line of the script that calls native code now.
void Explain(lua_State* state, std::string_view error);

}  // namespace MissingGlobal
