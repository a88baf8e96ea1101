#include "engine/frame/WallClock.h"

#include "engine/base/Errors.h"
#include "engine/frame/Clock.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <optional>
#include <string>

namespace {

// UTC when Clock::SinceStart() was 0. Null: the time comes from the system's clock.
std::optional<std::int64_t> s_TicksAtStart;
std::int64_t s_SkippedTicks = 0;  // by Skip, added to the system's clock

std::int64_t SystemTicks() {
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    return DateTime::TicksTo1970 + now.tv_sec * DateTime::TicksPerSecond + now.tv_nsec / 100 + s_SkippedTicks;
}

std::int64_t TicksSinceStart() { return static_cast<std::int64_t>(Clock::SinceStart() * DateTime::TicksPerSecond + 0.5); }

std::int64_t UtcTicks() {
    // Frames of a fixed length are computed much faster than they last. By the system's clock, a wait of some seconds
    // would take thousands of them, and another number in each run: so the calendar follows the engine's clock.
    if (!s_TicksAtStart && Clock::FixedFrameTime() > 0)
        s_TicksAtStart = SystemTicks() - TicksSinceStart();
    return s_TicksAtStart ? *s_TicksAtStart + TicksSinceStart() : SystemTicks();
}

// Returns by how many ticks local time is ahead of UTC at this moment.
std::int64_t OffsetAt(std::int64_t utcTicks) {
    tzset();  // or a player who travels would see the new zone after a restart only
    const std::time_t seconds = (utcTicks - DateTime::TicksTo1970) / DateTime::TicksPerSecond;
    std::tm local;
    return localtime_r(&seconds, &local) ? local.tm_gmtoff * DateTime::TicksPerSecond : 0;
}

DateTime InCalendar(std::int64_t ticks) { return DateTime(std::clamp<std::int64_t>(ticks, 0, DateTime::MaxTicks)); }

}  // namespace

DateTime WallClock::Utc() { return DateTime(UtcTicks()); }
DateTime WallClock::Local() { return ToLocal(Utc()); }

std::uint64_t WallClock::UnixMilliseconds() { return (UtcTicks() - DateTime::TicksTo1970) / DateTime::TicksPerMillisecond; }
double WallClock::ExactUnixMilliseconds() {
    return static_cast<double>(UtcTicks() - DateTime::TicksTo1970) / DateTime::TicksPerMillisecond;
}

DateTime WallClock::ToLocal(DateTime utc) { return InCalendar(utc.Ticks() + OffsetAt(utc.Ticks())); }

DateTime WallClock::ToUtc(DateTime local) {
    // The offsets a day earlier and a day later are those before and after any switch to or from summer time. If they
    // differ, the smaller one holds, unless only the larger one converts back to this local time.
    const std::int64_t ticks = local.Ticks();
    const std::int64_t before = OffsetAt(ticks - DateTime::TicksPerDay), after = OffsetAt(ticks + DateTime::TicksPerDay);
    const std::int64_t smaller = std::min(before, after), larger = std::max(before, after);
    const bool isLarger = OffsetAt(ticks - smaller) != smaller && OffsetAt(ticks - larger) == larger;
    return InCalendar(ticks - (isLarger ? larger : smaller));
}

void WallClock::StartAt(std::string_view localTime) {
    int year, month, day, hour, minute, second, length = 0;
    const std::string text(localTime);
    if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &year, &month, &day, &hour, &minute, &second, &length) != 6 ||
        length != static_cast<int>(text.size()))
        throw FormatError("Not a date like 2024-03-09T15:07:42: " + text);
    s_TicksAtStart = ToUtc(DateTime(year, month, day, hour, minute, second)).Ticks() - TicksSinceStart();
}

void WallClock::Skip(double seconds) { s_SkippedTicks += static_cast<std::int64_t>(seconds * DateTime::TicksPerSecond); }
