#pragma once

#include "client/words/IWordFilter.h"
#include "client/words/TrieNode.h"

#include <cstddef>

// A word filter from which neither capitals nor wide letters, symbols for numerals or the other Chinese script hide a word
// (WordHelper::ToSenseWord). What it finds is as it stands in the text.
//
// The filter itself is the root of the tree of its words.
class TrieFilter : public TrieNode, public IWordFilter {
public:
    void AddKey(std::u16string_view key) override;  // an empty one counts for nothing
    bool HasBadWord(std::u16string_view text) const override;
    // The shortest at the first place where there is one; and all, by their place and then by their length, also within others.
    std::u16string FindOne(std::u16string_view text) const override;
    std::vector<std::u16string> FindAll(std::u16string_view text) const override;
    // The longest at each place, and then goes on behind it.
    std::u16string Replace(std::u16string text, char16_t mask = '*') const override;

private:
    template <class F> void Walk(std::u16string_view text, std::size_t start, F found) const;
    std::u16string_view FindFirst(std::u16string_view text) const;
};
