#pragma once

#include "client/words/HashStringSet.h"

#include <cstddef>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

// A word filter that looks up every substring of a text: shorter ones first, and those of the same length from left to
// right. It compares UTF-16 code units as they are, so capitals and other forms of a character hide a word.
class HashFilter {
public:
    class Matches;

    void AddKey(std::u16string key);  // ignores an empty key

    bool HasBadWord(std::u16string_view text) const;
    std::u16string FindOne(std::u16string_view text) const;  // empty: there is none
    Matches FindAll(std::u16string text) const;              // also words within others
    // Masks each unit of a word. Where a word contains a shorter one of this filter, only the shorter one is masked.
    std::u16string Replace(std::u16string text, char16_t mask) const;

private:
    struct Place {
        std::size_t Length = 1, Start = 0;
    };
    bool FindNext(std::u16string_view text, Place& place) const;

    std::size_t m_maxKeyLength = 0;
    HashStringSet m_keys;
};

// The words in a text, each found only when a loop comes to it:
//
//     for (const std::u16string& word : filter.FindAll(text))
//
// Every loop searches anew, also for words that were added to the filter after FindAll. The filter has to outlive this object.
class HashFilter::Matches {
public:
    class Iterator {
    public:
        explicit Iterator(const Matches& matches) : m_Matches(&matches) { Find(); }
        std::u16string operator*() const { return m_Matches->m_Text.substr(m_Place.Start, m_Place.Length); }
        Iterator& operator++() {
            ++m_Place.Start;
            Find();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return !m_IsFound; }

    private:
        void Find() { m_IsFound = m_Matches->m_Filter->FindNext(m_Matches->m_Text, m_Place); }

        const Matches* m_Matches;
        Place m_Place;
        bool m_IsFound;
    };

    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    friend HashFilter;
    Matches(const HashFilter& filter, std::u16string text) : m_Filter(&filter), m_Text(std::move(text)) {}

    const HashFilter* m_Filter;
    std::u16string m_Text;
};
