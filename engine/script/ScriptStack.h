#pragma once

#include <string>

// Returns the calls that are under way in the running Lua thread (coroutine), the latest first, in the form of
// debug.traceback. Doesn't call that function, as scripts may have replaced it. Empty when there is no state, or when the
// thread's stack is full.
std::string ScriptStack();
