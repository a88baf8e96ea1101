#pragma once

#include <cstdint>
#include <string_view>

// The clock by which connections, the login and downloads measure their waits, and a way to look at packets.
class NetUtil {
public:
    static std::uint64_t GetTickCount();  // milliseconds since 1970, by the device's calendar

    // Write a whole packet to the log, for developers. Nothing calls them: bodies hold what must not be read there, and those
    // of the login are left out even so.
    static void PrintDataSend(std::string_view data);
    static void PrintDataRecv(std::string_view data);
};
