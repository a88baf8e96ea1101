#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The clock by which connections, the login and downloads measure their waits, and a way to look at packets.
class NetUtil {
public:
    static std::uint64_t GetTickCount();  // milliseconds since start; goes on while the player is away, and is never put back

    // Of a list of servers, "host:port" each.
    static std::vector<std::string> InRandomOrder(std::vector<std::string> urls);
    static std::optional<std::pair<std::string, int>> ParseAddress(const std::string& url);  // none, with an error line

    // Write a whole packet to the log, for developers. Nothing calls them: bodies hold what must not be read there, and those
    // of the login are left out even so.
    static void PrintDataSend(std::string_view data);
    static void PrintDataRecv(std::string_view data);
};
