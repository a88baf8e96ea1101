#include "client/words/HashFilter.h"

#include <algorithm>

void HashFilter::AddKey(std::u16string key) {
    const std::size_t length = key.size();
    if (length > 0 && m_keys.Add(std::move(key)))
        m_maxKeyLength = std::max(m_maxKeyLength, length);
}

// Finds the next word from a place on, in the order of the search, and moves the place to it.
bool HashFilter::FindNext(std::u16string_view text, Place& place) const {
    for (; place.Length <= std::min(m_maxKeyLength, text.size()); ++place.Length, place.Start = 0)
        for (; place.Start + place.Length <= text.size(); ++place.Start)
            if (m_keys.Contains(text, place.Start, place.Length))
                return true;
    return false;
}

bool HashFilter::HasBadWord(std::u16string_view text) const {
    Place place;
    return FindNext(text, place);
}

std::u16string HashFilter::FindOne(std::u16string_view text) const {
    Place place;
    return FindNext(text, place) ? std::u16string(text.substr(place.Start, place.Length)) : std::u16string();
}

HashFilter::Matches HashFilter::FindAll(std::u16string text) const { return Matches(*this, std::move(text)); }

std::u16string HashFilter::Replace(std::u16string text, char16_t mask) const {
    for (Place place; FindNext(text, place); place.Start += place.Length) {
        // Masks this word everywhere at once: further on, it takes precedence over a word of the same length that overlaps it.
        const std::u16string word = text.substr(place.Start, place.Length);
        for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + word.size()))
            std::fill_n(text.begin() + at, word.size(), mask);
    }
    return text;
}
