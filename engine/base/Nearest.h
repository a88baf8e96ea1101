#pragma once

#include <string>
#include <string_view>
#include <vector>

// Returns the name that was probably meant by `written`: one that is spelled nearly the same, or the only one that ends in the same
// word. Empty when there is none.
std::string_view Nearest(std::string_view written, const std::vector<std::string_view>& names);
// Returns the end of an error text about a name that isn't in the list: "; did you mean Position?". If no name is similar,
// returns a list of all names, "; it has Position, Rotation", or an empty text if there are more than 60.
std::string DidYouMean(std::string_view written, const std::vector<std::string_view>& names);
// Like DidYouMean, for an unknown variable in a script, but never lists all names. Leaves out names that are more than two letters
// longer, since most of these would only be found by their last word.
std::string DidYouMeanVariable(std::string_view written, std::vector<std::string_view> names);
