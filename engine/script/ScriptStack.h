#pragma once

#include <string>

// Returns the script calls that are under way, the latest first, in the form of debug.traceback. Doesn't call that
// function, as scripts may have replaced it. Empty when there is no state.
std::string ScriptStack();
