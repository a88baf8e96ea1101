#pragma once

#include "engine/base/DateTime.h"

#include <string_view>

template <class T> class Class;

// What the player did today already: flags that last until the day is over.
class DailyFlag {
public:
    static inline DateTime BeginTime{DateTime::TicksTo1970};  // for the scripts' reckoning

    // The year doesn't count: a flag reads as set again on the same day of any later one.
    static bool HasFlag(std::string_view key);
    static void SetFlag(std::string_view key);

    static double ZeroClickRemained();  // seconds to the next local midnight

private:
    static const Class<DailyFlag> s_Class;
};
