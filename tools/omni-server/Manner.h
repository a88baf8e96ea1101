#pragma once

#include "tools/omni-server/Server.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How a reply differs from the usual one: it is late or slow, fails, or isn't sent to its end.
struct Manner {
    Time Delay{0};                   // before the reply begins
    uint64_t Rate = 0;               // bytes of the body a second, 0: no limit
    std::optional<uint64_t> Cut;     // the connection ends after so many bytes of the body
    std::optional<uint64_t> Mute;    // nothing more comes after so many bytes of the body, though the connection stays
    std::optional<int> Status;       // instead of the true one; 0: the connection ends without a reply
    std::string Redirect;            // address to go to instead
    std::string Type;                // content type instead of the one that the file's name tells
    std::string Encoding;            // content encoding of the file, such as gzip

    std::optional<int> Answer;       // code instead of success, from the platform's accounts, the publisher and the game server
    bool IsNonsense = false;         // what they say can't be read
    int Queue = 0;                   // so many players are before this one
    std::string Then;                // what the player does in the platform's own menu: a method of it

    static const char* const Help;
    static const char* const PeerHelp;

    // False when there is no such word; throws std::invalid_argument when its value makes no sense.
    bool Set(std::string_view word, const std::string& value);
};

// Manners for requests whose address the caller can't write himself, read from a file.
class Rules {
public:
    static const char* const Help;

    // Throws std::runtime_error with file and line when something in it is wrong.
    void Read(const std::string& file);
    // The first rule for this path that still holds, counting this request.
    Manner Find(const std::string& path);

private:
    struct Rule {
        std::string Pattern;
        Manner How;
        std::optional<uint64_t> Times;
    };
    std::vector<Rule> m_Rules;
};
