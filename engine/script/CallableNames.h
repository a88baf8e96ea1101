#pragma once

#include <string_view>
#include <vector>

// All functions of objects and components that content can name: for stored listeners and the calls of clips. See
// Bind::CallByName.
std::vector<std::string_view> CallableNames();
