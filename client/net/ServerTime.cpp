#include "client/net/ServerTime.h"

#include "engine/frame/WallClock.h"

namespace {

double MillisecondsTo(DateTime now) { return static_cast<double>(now.Ticks() - DateTime::TicksTo1970) / DateTime::TicksPerMillisecond; }

// Cuts off the fraction. The server may send any number: one that is too large becomes the nearest limit, and NaN the lowest.
std::int64_t Whole(double milliseconds) {
    constexpr double End = 9e18;
    return milliseconds > -End ? milliseconds < End ? static_cast<std::int64_t>(milliseconds) : INT64_MAX : INT64_MIN;
}

// Times before 1970 become 0, as the result is unsigned.
std::uint64_t Reading(double milliseconds) { return milliseconds > 0 ? static_cast<std::uint64_t>(Whole(milliseconds)) : 0; }

}  // namespace

void ServerTime::Init(double serverTime, double serverLocalTime) {
    _utc_offset = Whole(serverTime - MillisecondsTo(WallClock::Utc()));
    _local_offset = Whole(serverLocalTime - MillisecondsTo(WallClock::Local()));
}

std::uint64_t ServerTime::GetCurTime() { return Reading(MillisecondsTo(WallClock::Utc()) + static_cast<double>(_utc_offset)); }
std::uint64_t ServerTime::GetCurLocalTime() { return Reading(MillisecondsTo(WallClock::Local()) + static_cast<double>(_local_offset)); }
