#pragma once

#include <string_view>

// Util::VersionCompare for versions that the file server names: a part that is no number counts as 0.
int CompareVersionTexts(std::string_view a, std::string_view b, int parts);
