#pragma once

#include "engine/base/DateTime.h"

#include <cstdint>
#include <optional>

// The game server's clock, in milliseconds since 1970. It runs on between two messages of the server, whatever becomes of the
// device's calendar; until the first one, it is the device's.
class ServerTime {
public:
    static void Init(double serverTime, double serverLocalTime);  // what the server says now

    static std::uint64_t GetCurTime();       // UTC
    static std::uint64_t GetCurLocalTime();  // in the server's zone, wherever the player is

private:
    struct Message {
        double Utc, Local;
        std::uint64_t Tick;  // when it came
    };
    static std::uint64_t Reading(double Message::* time, DateTime (*device)());

    static inline std::optional<Message> s_Latest;
};
