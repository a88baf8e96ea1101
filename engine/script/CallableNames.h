#pragma once

#include <string_view>
#include <vector>

// Returns the names of all functions of objects and components that content can name in stored listeners and in the
// calls of animation clips: those that Bind::CallByName can call.
std::vector<std::string_view> CallableNames();
