#pragma once

#include "client/words/HashStringSet.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// A word filter for short words, which rules out nearly every part of a text by a look into three tables. It compares UTF-16 code units
// as they are, so capitals and other forms of a character hide a word.
//
// After it has followed the beginning of a word for two units or more, it may go on behind them: with the words "abc" and "bd" it
// misses the second one in "abd".
class FastFilter {
public:
    FastFilter();

    void AddKey(std::u16string key);  // 1 to 16 units, or it throws RangeError

    bool HasBadWord(std::u16string_view text) const;
    // Where several words begin at the same place, these functions find only the shortest. They find no words that
    // begin inside one that was found.
    std::u16string FindOne(std::u16string_view text) const;  // empty: there is none
    std::vector<std::u16string> FindAll(std::u16string_view text) const;
    std::u16string Replace(std::u16string text, char16_t mask) const;  // masks each unit of a word

private:
    static constexpr std::int32_t CharTableSize = 65536;

    std::size_t FindNext(std::u16string_view text, std::size_t& start) const;

    std::size_t m_maxKeyLength = 0;
    HashStringSet m_keys;
    // For each UTF-16 code unit: a bit for each place that it has in a word, for each length of a word that begins with it, and for
    // each length of a word that ends with it.
    std::vector<std::uint16_t> m_positionMasks, m_firstCharLengthMasks, m_lastCharLengthMasks;
};
