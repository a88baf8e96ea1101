#pragma once

#include "engine/base/DateTime.h"

#include <string_view>

template <class T> class Class;

// What the player did today already: flags that last until the day is over.
class DailyFlag {
public:
    static inline DateTime BeginTime{DateTime::TicksTo1970};  // the beginning of 1970, for scripts that count time from there

    // Returns whether the flag was set today. Only the day's number in its year is compared: a flag that was set on the 60th day of a
    // year also counts as set on the 60th day of any later year.
    static bool HasFlag(std::string_view key);
    static void SetFlag(std::string_view key);  // sets the flag for the rest of the day

    static double ZeroClickRemained();  // seconds to the next local midnight

private:
    static const Class<DailyFlag> s_Class;
};
