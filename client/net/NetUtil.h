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
    static std::uint64_t GetTickCount();  // milliseconds since the start; never runs backwards, goes on while the app is in the background

    // Of a list of servers, "host:port" each.
    static std::vector<std::string> InRandomOrder(std::vector<std::string> urls);
    static std::optional<std::pair<std::string, int>> ParseAddress(const std::string& url);  // nothing for any other text, which is logged

    // Write a whole packet to the log, for developers. Nothing calls these functions: the log must not contain what is in the messages.
    // The bodies of those for the login are left out in any case.
    static void PrintDataSend(std::string_view data);
    static void PrintDataRecv(std::string_view data);
};
