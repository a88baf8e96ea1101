/*
 * Turns words such as "delay=3" into the fields of a Manner, and the lines of a rule file into a
 * list of patterns that each carry one. Set takes one word at a time; Rules::Read calls it for the
 * words behind a pattern and adds file and line to its errors. Rules::Find then looks a path up in
 * that list. It is more than a lookup: it counts down rules with "times", so a call can change
 * what the next one gets.
 */
#include "tools/omni-server/Manner.h"

#include <fnmatch.h>

#include <charconv>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// The whole value has to be a number: from_chars skips no spaces and stops at the first character
// that doesn't fit, so "5s" leaves a rest and is refused, as is an empty value.
template <class Number>
Number Parse(std::string_view word, const std::string& value, Number highest) {
    Number number{};
    const char* end = value.data() + value.size();
    const auto [rest, error] = std::from_chars(value.data(), end, number);
    // The range is tested as a negated "within", since a double can be read from "nan", for which
    // both comparisons are false.
    if (error != std::errc() || rest != end || !(number >= 0 && number <= highest))
        throw std::invalid_argument("no good value for " + std::string(word) + ": " + value);
    return number;
}

// 2^40 bytes, or 1 TiB. Rules::Read also takes it as the bound of "times".
constexpr uint64_t MostBytes = uint64_t(1) << 40;

}  // namespace

const char* const Manner::Help =
    "  delay=SECONDS     the reply begins so much later\n"
    "  rate=BYTES        so many bytes of the body a second\n"
    "  cut=BYTES         the connection ends after so many bytes of the body\n"
    "  mute=BYTES        nothing more comes after so many bytes of the body, though the connection stays\n"
    "  status=NUMBER     this status, with the file as body if there is one; 0: the connection ends without a reply\n"
    "  redirect=ADDRESS  sends the client there\n"
    "  type=TEXT         content type of the reply\n"
    "  encoding=TEXT     content encoding of the reply: gzip for a file that is kept so\n";

const char* const Manner::PeerHelp =
    "  /accounts/Login             answer=202 times=1           the first login at the platform fails\n"
    "  /accounts/SubmitGameData    delay=3 then=Logout          3 s after a report, the player logs out there; or SwitchAccount\n"
    "  /user/signin                answer=1                     the publisher refuses; answer=nonsense: what he says can't be read\n"
    "  game/LOGIN_REQ              answer=2                     a wrong password, by the reply's error codes\n"
    "  game/TOKEN_LOGIN_REQ        queue=5                      5 players are before him, and one enters each second\n"
    "  game/ENTERROLE_REQ          answer=nonsense              the reply can't be read\n"
    "  game/SCRIPTCALL_NTF         answer=1                     he is logged out, for this reason\n"
    "  game/LISTROLE_REQ           cut=0                        the link is cut, and the request is lost; cut=1: behind the reply\n"
    "  game/CREATEROLE_REQ         mute=0                       no reply comes\n"
    "  ftp/STOR                    status=552                   this command is refused; status=0: the server hangs up\n"
    "  ftp/END                     mute=0                       nothing is said at the end of a file; nor in the beginning with\n"
    "                                                           ftp/HELLO, nor when TLS should begin with ftp/TLS\n"
    "  ftp/DATA                    cut=1000                     an upload is broken off after so many bytes\n";

bool Manner::Set(std::string_view word, const std::string& value) {
    // A known word with a bad number throws, while an unknown word returns false.
    // "answer=nonsense" has to be tested before the numeric answer, or Parse would throw on it.
    if (word == "delay")
        Delay = Seconds(Parse<double>(word, value, 1e6));
    else if (word == "rate")
        Rate = Parse(word, value, MostBytes);
    else if (word == "cut")
        Cut = Parse(word, value, MostBytes);
    else if (word == "mute")
        Mute = Parse(word, value, MostBytes);
    else if (word == "status")
        Status = Parse(word, value, 599);
    else if (word == "redirect")
        Redirect = value;
    else if (word == "type")
        Type = value;
    else if (word == "encoding")
        Encoding = value;
    else if (word == "answer" && value == "nonsense")
        IsNonsense = true;
    else if (word == "answer")
        Answer = Parse(word, value, 1000);
    else if (word == "queue")
        Queue = Parse(word, value, 1000);
    else if (word == "then" && (value == "Logout" || value == "SwitchAccount"))
        Then = value;
    else
        return false;
    // The field is already set here, so whoever catches this has to drop the Manner. A line break
    // within a header's value would begin another header line.
    if (value.find_first_of("\r\n") != std::string::npos)
        throw std::invalid_argument("line break in " + std::string(word));
    return true;
}

const char* const Rules::Help =
    "  # the first two tries of every list fail, and packs come slowly\n"
    "  /lists/*  times=2 status=503\n"
    "  *.pack    delay=0.5 rate=200000\n";

void Rules::Read(const std::string& file) {
    std::ifstream input(file);
    if (!input)
        throw std::runtime_error("cannot read " + file);
    int number = 0;
    for (std::string line; std::getline(input, line);) {
        // Counts comments and empty lines too, so that an error names the line that an editor
        // shows.
        ++number;
        std::istringstream words(line);
        Rule rule;
        if (!(words >> rule.Pattern) || rule.Pattern[0] == '#')
            continue;
        try {
            for (std::string word; words >> word;) {
                // A word without "=" is all name: for "times", equals is 5 and the value is cut
                // from 5 as well, not from 6, where substr would throw. Only the first "=" splits,
                // so "redirect=/a?b=c" has the value "/a?b=c".
                const size_t equals = std::min(word.find('='), word.size());
                const std::string name = word.substr(0, equals);
                const std::string value = word.substr(std::min(equals + 1, word.size()));
                if (name == "times")
                    rule.Times = Parse(name, value, MostBytes);
                else if (!rule.How.Set(name, value))
                    throw std::invalid_argument("unknown word: " + word);
            }
        } catch (const std::invalid_argument& error) {
            throw std::runtime_error(file + ":" + std::to_string(number) + ": " + error.what());
        }
        // Reached only when the whole line was good. Rules from earlier lines stay when a later
        // line throws.
        m_Rules.push_back(std::move(rule));
    }
}

Manner Rules::Find(const std::string& path) {
    for (Rule& rule : m_Rules) {
        // Without "times" the optional is empty, which differs from 0, so the rule holds for good.
        // With no flags, "*" matches "/" too: "*.pack" fits "/meadow/a.pack".
        if (rule.Times == 0u || fnmatch(rule.Pattern.c_str(), path.c_str(), 0) != 0)
            continue;
        // Only the rule that answers is counted down. With "times=2" two calls get it, and the
        // third goes on to the rules behind it.
        if (rule.Times)
            --*rule.Times;
        return rule.How;
    }
    return {};
}
