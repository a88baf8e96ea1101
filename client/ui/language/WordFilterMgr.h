#pragma once

#include <bitset>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Finds and masks forbidden words in what players type, and knows which characters a name may have. Neither capitals nor
// separators within a word hide it. Scripts reach it through LuaHelper.
//
// Everything here counts in UTF-16 code units.
class WordFilterMgr {
public:
    static WordFilterMgr& Instance();

    // Reads "normal/BadWords" and "normal/CodeRanges" out of the packs. False when one can't be read to its end, which is logged: then
    // only the words that could be read are found, or names may have any character.
    bool Initialize();
    void Release() {}  // does nothing: both tables stay for the next game

    // Sets further characters that count as separators, written as within the brackets of a regular expression. Each call replaces
    // those of the one before. If they are malformed, Filter and HasFilterWord throw FormatError.
    void SetWordFilterPattern(std::string_view extra);

    // Returns the text with `replacement` in place of each character of a forbidden word.
    std::string Filter(std::string_view text, char16_t replacement) const;
    // Whether the text has a forbidden word. Unlike for Filter, a full stop within a word hides it.
    bool HasFilterWord(std::string_view text) const;
    // Whether the text has a character that isn't allowed in names.
    bool HasNontext(std::string_view text) const;

private:
    // A bracketed character class of a regular expression, as the set of its members.
    class Separators {
    public:
        explicit Separators(std::string pattern) : m_Pattern(std::move(pattern)) {}
        bool operator[](char16_t unit) const { return Members()[unit]; }

    private:
        using Set = std::bitset<0x10000>;
        const Set& Members() const;

        std::string m_Pattern;
        mutable std::optional<Set> m_Members;  // computed at the first use
    };
    struct CodeRange {
        std::uint32_t from, to;
    };

    WordFilterMgr() { SetWordFilterPattern(""); }
    bool LoadBadWords();
    bool LoadCodeRanges();
    const Separators& SeparatorsFor(std::u16string_view text) const;
    static std::u16string Clean(std::u16string_view text, const Separators& separators);
    static void MaskKey(std::u16string& text, std::u16string_view key, const Separators& separators, char16_t replacement);

    std::vector<std::u16string> keys;  // in lower case, the longest first
    std::vector<CodeRange> codeRanges;
    Separators wordFilterPattern{""};         // a full stop separates
    Separators wordFilterPatternKeepDot{""};  // a full stop is no separator: for texts and words that have one
};
