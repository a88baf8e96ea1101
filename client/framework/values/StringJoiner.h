#pragma once

#include "engine/base/Text.h"

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// A text that grows: + adds any value to the joiner itself.
//
//     StringJoiner name = folder;
//     name.Replace("/", "_") + "_" + number + ".pack";
//
// It can't be copied: after `auto b = a + 1`, b would look like the result, and a unchanged, but + has changed a.
class StringJoiner {
public:
    StringJoiner() = default;
    StringJoiner(std::string text) : m_Text(std::move(text)) {}
    StringJoiner(std::string_view text) : m_Text(text) {}
    StringJoiner(const char* text) : m_Text(text ? text : "") {}
    StringJoiner(StringJoiner&&) = default;
    StringJoiner& operator=(StringJoiner&&) = default;

    template <class T> StringJoiner& operator+(const T& value) & {
        if constexpr (std::is_same_v<T, char>)
            m_Text += value;  // a letter, not its number
        else
            m_Text += ToText(value);
        return *this;
    }
    template <class T> StringJoiner operator+(const T& value) && { return std::move(*this + value); }

    operator std::string() const { return m_Text; }
    const std::string& ToString() const { return m_Text; }
    int Length() const;  // in UTF-16 code units

    // Replace `what` everywhere, or only where it lies wholly in a range of UTF-16 code units. Throw std::invalid_argument when `what`
    // is empty, and RangeError when there is no such range.
    StringJoiner& Replace(std::string_view what, std::string_view with);
    StringJoiner& Replace(std::string_view what, std::string_view with, int start, int count);

    StringJoiner ToLower() const;  // returns a new text; this one stays as it is

private:
    std::string m_Text;
};
