#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct pcre2_real_code_16;

// A regular expression, compiled once and then used for any number of texts, from any thread. Texts are UTF-8 and are
// searched as UTF-16 code units, so "." matches one unit: half of an emoji. \s, \d and \w also match the white space, digits
// and letters of other alphabets; \uHHHH matches one unit.
class Pattern {
public:
    enum Options { NoOptions = 0, DotMatchesLineBreaks = 1, IgnoreCase = 2 };

    // Throws FormatError when the source is no valid regular expression.
    explicit Pattern(std::string_view source, int options = NoOptions);

    struct Group {
        std::size_t Start = 0, Length = 0;  // in 16-bit units, as Utf16 counts them
        std::string_view Text;              // a part of the text that was searched; no copy
        bool IsFound = false;
    };
    // The whole match, then the groups in parentheses.
    using Match = std::vector<Group>;

    static constexpr std::uint32_t MostSteps = 10'000'000;
    // All matches from left to right, without overlap. Long texts need no more stack than short ones. Throws
    // std::runtime_error when the search at one position takes more than `mostSteps` steps or 64 MB of memory, as with patterns
    // that backtrack without end.
    std::vector<Match> FindAll(std::string_view text, std::uint32_t mostSteps = MostSteps) const;
    bool IsIn(std::string_view text) const;

    // Returns the text with each match replaced by what the function returns for it.
    std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& replacement) const;

private:
    std::vector<Match> Find(std::string_view text, std::size_t most, std::uint32_t mostSteps) const;

    std::shared_ptr<const pcre2_real_code_16> m_Code;
};
