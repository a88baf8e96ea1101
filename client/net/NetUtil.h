#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A clock for timeouts and pauses, helpers for the addresses of servers, and functions that log packets.
class NetUtil {
public:
    static std::uint64_t GetTickCount();  // milliseconds since the start; never runs backwards, goes on while the app is in the background

    // The addresses of servers are texts such as "host:port".
    static std::vector<std::string> InRandomOrder(std::vector<std::string> urls);
    static std::optional<std::pair<std::string, int>> ParseAddress(const std::string& url);  // nothing for any other text, which is logged

    // Write a whole packet to the log, for developers. Nothing calls these functions: the log must not contain what is in the messages.
    // Bodies with a password, a token or an activation code are left out in any case.
    static void PrintDataSend(std::string_view data);
    static void PrintDataRecv(std::string_view data);
};
