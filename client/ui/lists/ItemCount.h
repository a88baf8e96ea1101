#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <cstdint>

// So many items does a list get that is asked for this number of them. Millions are a mistake, and could take all memory.
inline int ItemCount(std::int64_t asked) {
    constexpr std::int64_t Most = 10'000'000;
    if (asked > Most)
        throw RangeError("A list can't have " + ToText(asked) + " items");
    return static_cast<int>(std::max<std::int64_t>(asked, 0));
}
