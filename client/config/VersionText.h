#pragma once

#include <string_view>

// Compares the first `parts` numbers of two versions such as "1.10.0". Returns -1, 0 or 1. When one of them ends before a difference,
// it is the lower one. Throws for a part that is no number.
int CompareVersions(std::string_view a, std::string_view b, int parts);
// The same for versions that the file server names: a part that is no number counts as 0.
int CompareVersionTexts(std::string_view a, std::string_view b, int parts);
