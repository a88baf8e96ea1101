#pragma once

#include <string_view>

// -1, 0 or 1 by the first `parts` numbers of "1.10.0". A text that has none left then counts as lower. Throws for a part
// that is no number.
int CompareVersions(std::string_view a, std::string_view b, int parts);
// For versions that the file server names: such a part counts as 0.
int CompareVersionTexts(std::string_view a, std::string_view b, int parts);
