#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <cstdint>

// Returns how many items a list gets when a script asks for this number: at least 0. Throws when there are too many, which is a mistake
// and could take all memory.
inline int ItemCount(std::int64_t asked) {
    constexpr std::int64_t Most = 10'000'000;
    if (asked > Most)
        throw RangeError("A list can't have " + ToText(asked) + " items");
    return static_cast<int>(std::max<std::int64_t>(asked, 0));
}
