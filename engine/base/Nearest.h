#pragma once

#include <string>
#include <string_view>
#include <vector>

// Which of these names somebody probably meant by another one; empty when none is near.
std::string_view Nearest(std::string_view written, const std::vector<std::string_view>& names);
// Helps on whoever wrote a name that isn't among these: with the one that was meant, or else with all of them, if they are few.
// The end of an error text: "; did you mean Position?"
std::string DidYouMean(std::string_view written, const std::vector<std::string_view>& names);
// The same for a script's variable, which may be no class at all: what is much longer only ends in the same word.
std::string DidYouMeanVariable(std::string_view written, std::vector<std::string_view> names);
