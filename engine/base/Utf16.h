#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Texts are UTF-8, but the limits for players' names, positions in typed texts and the like count UTF-16 code units. These
// functions convert between the two. A character outside the first 65,536 has two units.
namespace Utf16 {

std::size_t Length(std::string_view text);

// Byte position of a unit, and the reverse. Beyond the end: the text's length. A position inside a character is that of
// its start.
std::size_t ByteOf(std::string_view text, std::size_t unit);
std::size_t UnitOf(std::string_view text, std::size_t byte);

// `start` and `length` are in units; what lies beyond the end is left out. Half a character at either end becomes U+FFFD.
std::string Substring(std::string_view text, std::size_t start, std::size_t length = std::string_view::npos);

// Surrogates: the two units of a character outside the first 65,536.
constexpr bool IsFirstHalf(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
constexpr bool IsSecondHalf(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
constexpr bool IsHalf(char32_t unit) { return IsFirstHalf(unit) || IsSecondHalf(unit); }
constexpr char32_t Joined(char32_t firstHalf, char32_t secondHalf) {
    return 0x10000 + ((firstHalf - 0xD800) << 10) + (secondHalf - 0xDC00);
}

// Whether a position lies between the two units of a character.
constexpr bool IsInside(std::u16string_view units, std::size_t position) {
    return position > 0 && position < units.size() && IsFirstHalf(units[position - 1]) && IsSecondHalf(units[position]);
}

std::u16string FromUtf8(std::string_view text);
std::string ToUtf8(std::u16string_view units);

// Returns the character that starts at `byte`, and moves `byte` on to the next character. Bytes that are no UTF-8 read as U+FFFD.
char32_t NextCharacter(std::string_view text, std::size_t& byte);
void AppendCharacter(std::string& text, char32_t character);

// Returns the lower-case form of a letter of any alphabet, and other characters as they are.
char32_t ToLower(char32_t character);

bool IsUtf8(std::string_view bytes);

// A file's or reply's bytes as text: by their byte-order mark (UTF-8, UTF-16, UTF-32), which is dropped, else as UTF-8.
// What isn't valid becomes U+FFFD.
std::string Decode(std::string_view bytes);

}  // namespace Utf16
