#pragma once

#include <string>
#include <string_view>
#include <vector>

// Which of these names somebody probably meant by another one; empty when none is near.
std::string_view Nearest(std::string_view written, const std::vector<std::string_view>& names);
// The end of an error text about a name that isn't among these: "; did you mean Position?", or a list of all names if
// none is near and they are few.
std::string DidYouMean(std::string_view written, const std::vector<std::string_view>& names);
// The same for an unknown variable in a script. Leaves out names that are much longer: they only end in the same word.
std::string DidYouMeanVariable(std::string_view written, std::vector<std::string_view> names);
