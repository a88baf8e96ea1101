#pragma once

#include <string_view>

struct lua_State;

// Finds misspelt global variables. A script reads nil from such a variable, and the error that follows doesn't name it.
namespace MissingGlobal {

// Looks for a global variable that is nil in the line in which a script is calling native code now. If there is one,
// notes it in ErrorHints as the probable reason for this error.
void Explain(lua_State* state, std::string_view error);

}  // namespace MissingGlobal
