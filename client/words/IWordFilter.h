#pragma once

#include <string>
#include <string_view>
#include <vector>

// Finds words that nobody should write, in UTF-16 texts.
class IWordFilter {
public:
    virtual ~IWordFilter() = default;

    virtual void AddKey(std::u16string_view key) = 0;
    virtual bool HasBadWord(std::u16string_view text) const = 0;
    virtual std::u16string FindOne(std::u16string_view text) const = 0;  // empty: there is none
    virtual std::vector<std::u16string> FindAll(std::u16string_view text) const = 0;
    virtual std::u16string Replace(std::u16string text, char16_t mask) const = 0;  // masks each unit of a word
};
