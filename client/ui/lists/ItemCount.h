#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>

// So many items does a list get that is asked for this number of them. Millions are a mistake, and could take all memory.
inline int ItemCount(int asked) {
    constexpr int Most = 10'000'000;
    if (asked > Most)
        throw RangeError("A list can't have " + ToText(asked) + " items");
    return std::max(asked, 0);
}
