#include "client/net/ServerTime.h"

#include "client/net/NetUtil.h"
#include "engine/frame/WallClock.h"

#include <algorithm>

void ServerTime::Init(double serverTime, double serverLocalTime) { s_Latest = {serverTime, serverLocalTime, NetUtil::GetTickCount()}; }

std::uint64_t ServerTime::GetCurTime() { return Reading(&Message::Utc, &WallClock::Utc); }
std::uint64_t ServerTime::GetCurLocalTime() { return Reading(&Message::Local, &WallClock::Local); }

// The server may say anything, which has to end in some number. No clock shows a time before 1970.
std::uint64_t ServerTime::Reading(double Message::* time, DateTime (*device)()) {
    constexpr double End = 9e18;
    const double now = s_Latest ? (*s_Latest).*time + static_cast<double>(NetUtil::GetTickCount() - s_Latest->Tick)
                                : static_cast<double>(device().Ticks() - DateTime::TicksTo1970) / DateTime::TicksPerMillisecond;
    return now > 0 ? static_cast<std::uint64_t>(std::min(now, End)) : 0;
}
