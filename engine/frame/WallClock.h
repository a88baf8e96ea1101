#pragma once

#include <cstdint>
#include <string_view>

// The calendar, in ticks of 100 ns since the first of January of year 1. May jump either way.
namespace WallClock {

struct Fields {
    int Year, Month, Day, Hour, Minute, Second, Millisecond;
    int DayOfWeek;  // 0 = Sunday
    int DayOfYear;
};

std::int64_t UtcTicks();
std::int64_t LocalTicks();  // in the device's zone, with its summer time
std::uint64_t UnixMilliseconds();
double ExactUnixMilliseconds();

Fields FieldsOf(std::int64_t ticks);
std::int64_t TicksOf(const Fields& fields);
std::int64_t ToLocal(std::int64_t utcTicks);
std::int64_t ToUtc(std::int64_t localTicks);

// From now on the calendar starts at this local time ("2024-03-09T15:07:42") and follows the engine's real time.
void StartAt(std::string_view localTime);

}  // namespace WallClock
