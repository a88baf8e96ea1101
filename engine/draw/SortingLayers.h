#pragma once

#include <string>
#include <string_view>
#include <vector>

// Named floors of the drawing order, "Default" the lowest unless set otherwise. What stands on a higher one covers what
// stands on the lower ones.
namespace SortingLayers {

// All of them, lowest first. "Default" is put first when it is missing.
void SetNames(std::vector<std::string> lowestFirst);
const std::vector<std::string>& Names();

// Place in the order. A name that is not known yet becomes the highest layer.
int Place(std::string_view name);

}  // namespace SortingLayers
