#pragma once

#include "engine/base/DateTime.h"

#include <cstdint>
#include <string_view>

// Date and time of day. They jump forward or back when the system's clock is set, and go on while the game is paused.
// With Clock::SetFixedFrameTime, they start at the system's time and then follow the frames.
namespace WallClock {

DateTime Utc();    // the present time in UTC
DateTime Local();  // in the device's zone, with its summer time
std::uint64_t UnixMilliseconds();
double ExactUnixMilliseconds();

DateTime ToLocal(DateTime utc);
// Of an hour that comes twice, when summer time ends, the later one is meant. Times in the hour that is left out when
// summer time begins count as an hour later: 02:30 as 03:30.
DateTime ToUtc(DateTime local);

// Sets the calendar to this local time ("2024-03-09T15:07:42"). From then on it follows Clock::SinceStart, not the
// system's clock. Throws FormatError for any other form, and RangeError for a date that doesn't exist.
void StartAt(std::string_view localTime);

void Skip(double seconds);  // a pause that took no real time: see App::PauseFor

}  // namespace WallClock
