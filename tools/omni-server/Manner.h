#pragma once

#include "tools/omni-server/Server.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How a reply differs from the usual one: it is late or slow, fails, or isn't sent to its end.
struct Manner {
    // The fields up to Encoding are described as they work for HTTP. PeerHelp has examples for the messages of the game and for FTP.
    Time Delay{0};                   // before the reply begins
    uint64_t Rate = 0;               // bytes of the body a second, 0: no limit
    std::optional<uint64_t> Cut;     // the connection ends after so many bytes of the body
    std::optional<uint64_t> Mute;    // nothing more comes after so many bytes of the body, though the connection stays
    std::optional<int> Status;       // instead of the true one; 0: the connection ends without a reply
    std::string Redirect;            // address to go to instead
    std::string Type;                // content type instead of the one that the file's name tells
    std::string Encoding;            // content encoding of the file, such as gzip

    std::optional<int> Answer;       // code instead of success, from the platform's accounts, the publisher and the game server
    bool IsNonsense = false;         // the accounts, the publisher or the game server sends a malformed reply
    int Queue = 0;                   // so many players are before this one in the game server's login queue
    std::string Then;                // what the player then does in the platform's own menu: "Logout" or "SwitchAccount"

    static const char* const Help;
    static const char* const PeerHelp;

    // Sets the field that a word such as "delay" stands for. Returns false when there is no such word, or "then" can't have this value.
    // Throws std::invalid_argument when another word's value makes no sense.
    bool Set(std::string_view word, const std::string& value);
};

// Manners by the path of a request, read from a file: for requests of programs that can't be told to add words to the address.
class Rules {
public:
    static const char* const Help;

    // Throws std::runtime_error with file and line when something in it is wrong.
    void Read(const std::string& file);
    // Returns the manner of the first rule that fits this path and still holds, or else the usual manner. A rule with "times" only
    // holds for so many calls.
    Manner Find(const std::string& path);

private:
    struct Rule {
        std::string Pattern;
        Manner How;
        std::optional<uint64_t> Times;
    };
    std::vector<Rule> m_Rules;
};
