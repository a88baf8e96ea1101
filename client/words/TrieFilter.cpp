/*
 * Matches texts against a tree of words, one UTF-16 code unit for each level. Words and texts go
 * through the same conversion on their way into the tree, which is why different spellings meet at
 * the same node. The searches all use one walk from a given place and differ in what their
 * callback keeps and whether it lets the walk go on.
 */
#include "client/words/TrieFilter.h"

#include "client/words/WordHelper.h"

#include <algorithm>

void TrieFilter::AddKey(std::u16string_view key) {
    if (key.empty())
        return;
    TrieNode* node = this;
    for (const char16_t unit : key)
        node = &node->Add(WordHelper::ToSenseWord(unit));
    // The mark is needed even where the node has children: with "ab" and "abc", the node of "b"
    // ends one word and continues another.
    node->m_end = true;
}

// Calls `found` with the length of each word that begins at `start`, the shortest first, until it returns false.
template <class F> void TrieFilter::Walk(std::u16string_view text, std::size_t start, F found) const {
    const TrieNode* node = this;
    for (std::size_t end = start; end < text.size();) {
        node = node->TryGetValue(WordHelper::ToSenseWord(text[end++]));
        // The index has already moved past the unit just read, so end - start is the length
        // including it.
        if (!node || (node->m_end && !found(end - start)))
            return;
    }
}

std::u16string_view TrieFilter::FindFirst(std::u16string_view text) const {
    std::size_t shortest = 0;
    for (std::size_t start = 0; start < text.size(); ++start) {
        Walk(text, start, [&](std::size_t length) {
            shortest = length;
            return false;
        });
        if (shortest > 0)
            return text.substr(start, shortest);
    }
    return {};
}

bool TrieFilter::HasBadWord(std::u16string_view text) const { return !FindFirst(text).empty(); }
std::u16string TrieFilter::FindOne(std::u16string_view text) const { return std::u16string(FindFirst(text)); }

std::vector<std::u16string> TrieFilter::FindAll(std::u16string_view text) const {
    std::vector<std::u16string> words;
    for (std::size_t start = 0; start < text.size(); ++start)
        Walk(text, start, [&](std::size_t length) {
            words.emplace_back(text.substr(start, length));
            return true;
        });
    return words;
}

std::u16string TrieFilter::Replace(std::u16string text, char16_t mask) const {
    for (std::size_t start = 0; start < text.size();) {
        std::size_t longest = 0;
        Walk(text, start, [&](std::size_t length) {
            longest = length;
            return true;
        });
        // The walk reports lengths in rising order, so the last one kept is the longest: with "ab"
        // and "abcd", "abcdx" becomes "****x". If there is no word, longest is 0 and nothing is
        // filled.
        std::fill_n(text.begin() + start, longest, mask);
        start += std::max<std::size_t>(longest, 1);
    }
    return text;
}
