#pragma once

#include "engine/base/DateTime.h"

#include <cstdint>
#include <string_view>

// The calendar. It may jump either way, and counts pauses too. While frames have a fixed length it starts at the present
// moment and follows them.
namespace WallClock {

DateTime Utc();
DateTime Local();  // in the device's zone, with its summer time
std::uint64_t UnixMilliseconds();
double ExactUnixMilliseconds();

// An hour that comes twice is the later one; one that summer time leaves out counts on from the hour before.
DateTime ToLocal(DateTime utc);
DateTime ToUtc(DateTime local);

// From now on the calendar starts at this local time ("2024-03-09T15:07:42") and follows the engine's real time.
// Throws FormatError.
void StartAt(std::string_view localTime);

void Skip(double seconds);  // a pause that took no real time: see App::PauseFor

}  // namespace WallClock
