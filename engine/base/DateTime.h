#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

class AnyValue;

// A moment of the calendar, in ticks of 100 ns since the start of year 1. It has no time zone: only the code that
// makes a DateTime knows whether it is local time or UTC. In scripts, DateTime.New takes year, month and day, or these with hour, minute
// and second.
class DateTime {
public:
    static constexpr std::int64_t TicksPerMillisecond = 10'000;
    static constexpr std::int64_t TicksPerSecond = 1'000 * TicksPerMillisecond;
    static constexpr std::int64_t TicksPerDay = 86'400 * TicksPerSecond;
    static constexpr std::int64_t DaysTo1970 = 719'162;
    static constexpr std::int64_t TicksTo1970 = DaysTo1970 * TicksPerDay;
    static constexpr std::int64_t MaxTicks = 3'652'059 * TicksPerDay - 1;  // the end of year 9999

    DateTime() = default;
    // Both throw RangeError for what isn't in the calendar.
    explicit DateTime(std::int64_t ticks);
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);

    std::int64_t Ticks() const { return m_Ticks; }

    int Year() const;
    int Month() const;      // 1 to 12
    int Day() const;        // 1 to 31
    int DayOfWeek() const;  // Sunday is 0
    int Hour() const;
    int Minute() const;
    int Second() const;
    int Millisecond() const;
    DateTime Date() const { return DateTime(m_Ticks - m_Ticks % TicksPerDay); }  // the day's start

    auto operator<=>(const DateTime&) const = default;
    AnyValue AsAny() const;

private:
    std::int64_t m_Ticks = 0;
};

// Returns month, day, year and time, such as "03/09/2024 15:07:42".
std::string ToText(const DateTime& date);
// In a pattern: yyyy yy MM M dd d HH H (24 hours) hh h (12 hours) mm m ss s, and f for each decimal of the second.
// All other characters stand for themselves, and so do these letters between quotes or after a backslash.
std::string ToText(const DateTime& date, std::string_view pattern);
