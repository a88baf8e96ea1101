/*
 * Keeps each daily flag as a date in the preferences: SetFlag writes the local date as text under
 * the key, and HasFlag parses that text and compares its day of the year with today's. Text that
 * can't be parsed counts as no flag. DateTime is registered here for scripts too.
 */
#include "client/framework/values/DailyFlag.h"

#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/device/Preferences.h"
#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"

#include <cstdio>
#include <optional>
#include <string>

namespace {

// Counts from 0: on 1 March of a common year, 59 whole days have passed since 1 January, so the
// result is 59.
int DayOfYear(DateTime date) { return static_cast<int>((date.Ticks() - DateTime(date.Year(), 1, 1).Ticks()) / DateTime::TicksPerDay); }

std::optional<DateTime> ReadDate(const std::string& text) try {
    int year, month, day, length = 0;
    // %n stores how many characters were read, which refuses trailing text: for "2024-03-01x",
    // length is 10 but the size is 11.
    if (std::sscanf(text.c_str(), "%4d-%2d-%2d%n", &year, &month, &day, &length) != 3 || length != int(text.size()))
        return std::nullopt;
    // The pattern checks only the shape, so numbers that make no date, such as month 13, get this
    // far.
    return DateTime(year, month, day);
} catch (const RangeError&) {
    return std::nullopt;
}

}  // namespace

bool DailyFlag::HasFlag(std::string_view key) {
    const auto set = ReadDate(Preferences::GetText(key));
    return set && DayOfYear(*set) == DayOfYear(WallClock::Local());
}

void DailyFlag::SetFlag(std::string_view key) { Preferences::SetText(key, Format("{0:yyyy-MM-dd}", WallClock::Local())); }

double DailyFlag::ZeroClickRemained() {
    // At 23:00, 23 hours have passed and 3600 seconds remain. At midnight itself the result is a
    // whole day, 86400, and not 0.
    const std::int64_t sinceMidnight = WallClock::Local().Ticks() % DateTime::TicksPerDay;
    return static_cast<double>(DateTime::TicksPerDay - sinceMidnight) / DateTime::TicksPerSecond;
}

const Class<DailyFlag> DailyFlag::s_Class("DailyFlag", [](Builder<DailyFlag>& c) {
    c.Function("HasFlag", &DailyFlag::HasFlag);
    c.Function("SetFlag", &DailyFlag::SetFlag);
    c.Variable("BeginTime", &BeginTime);
    c.Property("ZeroClickRemained", &DailyFlag::ZeroClickRemained);
});

namespace {

const Class<DateTime> s_DateTime("DateTime", [](Builder<DateTime>& c) {
    c.New<int, int, int>();
    c.New<int, int, int, int, int, int>();
    c.Property("Local", &WallClock::Local);
    c.Property("Utc", &WallClock::Utc);
    c.Property("Ticks", &DateTime::Ticks);
    c.Property("Year", &DateTime::Year);
    c.Property("Month", &DateTime::Month);
    c.Property("Day", &DateTime::Day);
    c.Property("DayOfWeek", &DateTime::DayOfWeek);
    c.Property("Hour", &DateTime::Hour);
    c.Property("Minute", &DateTime::Minute);
    c.Property("Second", &DateTime::Second);
    c.Property("Millisecond", &DateTime::Millisecond);
});

}  // namespace
