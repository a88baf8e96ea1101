/*
 * Searches a text for words by following it unit by unit from a possible beginning, and asks the
 * hash set only when the bit masks allow a word of just that length. AddKey fills the masks and
 * the set together; a word missing from either would not be found. All searches share one scan,
 * which reports a length and moves the caller's start, so a caller that wants more words has to
 * step over the one it got.
 */
#include "client/words/FastFilter.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>

namespace {

constexpr std::size_t LongestKey = 16;  // a mask has a bit for each place in a word

}  // namespace

FastFilter::FastFilter() : m_positionMasks(CharTableSize), m_firstCharLengthMasks(CharTableSize), m_lastCharLengthMasks(CharTableSize) {}

void FastFilter::AddKey(std::u16string key) {
    if (key.size() > LongestKey)
        throw RangeError("参数最大" + ToText(LongestKey) + "个字符");
    if (key.empty())
        throw RangeError("A word to filter has at least one character.");
    // Both checks come before this first change, so a rejected key leaves the filter as it was.
    m_maxKeyLength = std::max(m_maxKeyLength, key.size());
    for (std::size_t i = 0; i < key.size(); ++i)
        m_positionMasks[key[i]] |= 1u << i;
    // A word of n units has bit n - 1: "abc" sets bit 2 for "a" as its first and for "c" as its
    // last unit. This is also the bit of the last unit's place, so FindNext needs a single bit for
    // all three tables.
    const unsigned length = 1u << (key.size() - 1);
    m_firstCharLengthMasks[key.front()] |= length;
    m_lastCharLengthMasks[key.back()] |= length;
    m_keys.Add(std::move(key));
}

// Finds the next word from `start` on, and moves `start` to it. Returns its length, or 0 when there is none.
std::size_t FastFilter::FindNext(std::u16string_view text, std::size_t& start) const {
    while (start < text.size()) {
        const std::size_t longest = std::min(m_maxKeyLength, text.size() - start);
        std::size_t offset = 0;
        for (; offset < longest; ++offset) {
            const char16_t unit = text[start + offset];
            const unsigned bit = 1u << offset;
            if (!(m_positionMasks[unit] & bit))
                break;
            // The masks can agree by chance: with the words "ab" and "cd", the text "ad" passes
            // all three. Only the set decides.
            if (m_lastCharLengthMasks[unit] & m_firstCharLengthMasks[text[start]] & bit && m_keys.Contains(text, start, offset + 1))
                return offset + 1;
        }
        // A break at offset 0 still has to move on by 1, or the scan would stand still. After a
        // later break, the unit that didn't fit becomes the next beginning.
        start += offset < longest ? std::max<std::size_t>(offset, 1) : 1;
    }
    return 0;
}

bool FastFilter::HasBadWord(std::u16string_view text) const {
    std::size_t start = 0;
    return FindNext(text, start) > 0;
}

std::u16string FastFilter::FindOne(std::u16string_view text) const {
    std::size_t start = 0;
    const std::size_t length = FindNext(text, start);
    // Without a match, start has reached the end of the text, where substr is still allowed and
    // gives an empty text.
    return std::u16string(text.substr(start, length));
}

std::vector<std::u16string> FastFilter::FindAll(std::u16string_view text) const {
    std::vector<std::u16string> words;
    for (std::size_t start = 0, length; (length = FindNext(text, start)) > 0; start += length)
        words.emplace_back(text.substr(start, length));
    return words;
}

std::u16string FastFilter::Replace(std::u16string text, char16_t mask) const {
    for (std::size_t start = 0, length; (length = FindNext(text, start)) > 0; start += length)
        std::fill_n(text.begin() + start, length, mask);
    return text;
}
