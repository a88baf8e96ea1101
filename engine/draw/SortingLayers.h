#pragma once

#include <string>
#include <string_view>
#include <vector>

// The named layers of the drawing order. In a camera's picture, canvases, sprites and effects on a higher layer cover those
// on lower ones. "Default" is the lowest layer unless SetNames is called with another order.
namespace SortingLayers {

// Sets the names of all layers, lowest first. "Default" is put first when it is missing.
void SetNames(std::vector<std::string> lowestFirst);
const std::vector<std::string>& Names();

// Place in the order. A name that is not known yet becomes the highest layer.
int Place(std::string_view name);

}  // namespace SortingLayers
