#pragma once

#include <string>

// The scripts' calls that are under way, the latest first, as their own debug.traceback gives them; but they have no say in it.
std::string ScriptStack();
