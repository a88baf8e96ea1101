#pragma once

#include <string_view>
#include <vector>

// Which of these names somebody probably meant by another one; empty when none is near.
std::string_view Nearest(std::string_view written, const std::vector<std::string_view>& names);
