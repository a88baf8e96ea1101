#pragma once

#include <cstdint>

// The game server's clock, in milliseconds since 1970. It follows the device's own between two messages of the server; until
// the first one, it is the device's.
class ServerTime {
public:
    static void Init(double serverTime, double serverLocalTime);  // with the server's present time: in UTC, and in its own zone

    static std::uint64_t GetCurTime();       // UTC
    static std::uint64_t GetCurLocalTime();  // in the server's zone, wherever the player is

private:
    // Milliseconds that the server is ahead of the device.
    static inline std::int64_t _utc_offset = 0;
    static inline std::int64_t _local_offset = 0;
};
