#pragma once

#include "client/words/IWordFilter.h"
#include "client/words/TrieNode.h"

#include <cstddef>

// A word filter that also finds words in capitals, fullwidth letters, symbols for numerals or the other Chinese script
// (WordHelper::ToSenseWord). It returns them as they stand in the text.
//
// The filter itself is the root of the tree of its words.
class TrieFilter : public TrieNode, public IWordFilter {
public:
    void AddKey(std::u16string_view key) override;  // ignores an empty key
    bool HasBadWord(std::u16string_view text) const override;
    // FindOne: the shortest word at the first place that has any. FindAll: all words, by place and then by length, also within others.
    std::u16string FindOne(std::u16string_view text) const override;
    std::vector<std::u16string> FindAll(std::u16string_view text) const override;
    // Masks the longest word at a place, and then goes on behind it.
    std::u16string Replace(std::u16string text, char16_t mask = '*') const override;

private:
    template <class F> void Walk(std::u16string_view text, std::size_t start, F found) const;
    std::u16string_view FindFirst(std::u16string_view text) const;
};
