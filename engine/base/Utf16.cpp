/*
 * Converts between UTF-8, UTF-16 and positions counted in either. NextCharacter decodes one
 * character and AppendCharacter encodes one, both putting U+FFFD in place of what is invalid; the
 * conversions are loops around them. ByteOf and UnitOf translate positions by walking from the
 * start of the text, with AsciiLength as a shortcut, and Substring builds on both. Decode chooses
 * the conversion for outside bytes by their byte-order mark.
 */
#include "engine/base/Utf16.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <cwctype>
#include <locale.h>

namespace {

constexpr char32_t Replacement = 0xFFFD;
constexpr std::size_t UnitsOf(char32_t character) { return character >= 0x10000 ? 2 : 1; }

// Returns how many bytes at the start are ASCII, where each byte is one unit. Most texts have no others.
std::size_t AsciiLength(std::string_view text) {
    std::size_t i = 0;
    // Tests the top bits of eight bytes at once, which works in either byte order; memcpy allows
    // any alignment. The loop below finds the exact place or handles the last few bytes.
    for (std::uint64_t eight; i + 8 <= text.size(); i += 8) {
        std::memcpy(&eight, text.data() + i, 8);
        if (eight & 0x8080808080808080)
            break;
    }
    while (i < text.size() && static_cast<unsigned char>(text[i]) < 0x80)
        ++i;
    return i;
}

// Text from units of 2 or 4 bytes in either byte order.
template <std::size_t Size, bool BigEndian> std::string FromUnits(std::string_view bytes) {
    std::string text;
    const auto unitAt = [&](std::size_t i) {
        char32_t unit = 0;
        // Takes the highest byte first: little-endian 3D D8 gives 0xD83D.
        for (std::size_t b = 0; b < Size; ++b)
            unit = unit << 8 | static_cast<unsigned char>(bytes[i + (BigEndian ? b : Size - 1 - b)]);
        return unit;
    };
    std::size_t i = 0;
    for (; i + Size <= bytes.size(); i += Size) {
        char32_t character = unitAt(i);
        // Only 2-byte units form pairs. A half without its partner goes on alone, and
        // AppendCharacter makes it U+FFFD.
        if (Size == 2 && Utf16::IsFirstHalf(character) && i + 2 * Size <= bytes.size() && Utf16::IsSecondHalf(unitAt(i + Size))) {
            character = Utf16::Joined(character, unitAt(i + Size));
            i += Size;
        }
        Utf16::AppendCharacter(text, character);
    }
    // Left-over bytes, too few for a unit, become one U+FFFD.
    if (i < bytes.size())
        Utf16::AppendCharacter(text, Replacement);
    return text;
}

}  // namespace

char32_t Utf16::ToLower(char32_t character) {
    // Made once, on the first call, and independent of the locale that the program has set.
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return static_cast<char32_t>(towlower_l(static_cast<wint_t>(character), letters));
}

// `byte` must lie before the end of the text. It moves on by at least one, even for invalid bytes,
// so loops around this function end.
char32_t Utf16::NextCharacter(std::string_view text, std::size_t& byte) {
    const auto lead = static_cast<unsigned char>(text[byte++]);
    if (lead < 0x80)
        return lead;
    // 0x80 to 0xBF can't begin a character, 0xC0 and 0xC1 would only begin overlong forms, and
    // from 0xF5 on the values are too large.
    const int following = lead >= 0xC2 && lead < 0xE0 ? 1 : lead >= 0xE0 && lead < 0xF0 ? 2 : lead >= 0xF0 && lead < 0xF5 ? 3 : 0;
    if (following == 0)
        return Replacement;

    // The limits of the second byte rule out overlong sequences, surrogates and values above 0x10FFFF.
    unsigned char low = 0x80, high = 0xBF;
    if (lead == 0xE0)
        low = 0xA0;
    if (lead == 0xED)
        high = 0x9F;
    if (lead == 0xF0)
        low = 0x90;
    if (lead == 0xF4)
        high = 0x8F;
    // Keeps the lead's own bits: 5, 4 or 3 of them for 1, 2 or 3 following bytes. E2 82 AC gives
    // 2, then 0x82, then 0x20AC.
    char32_t character = lead & (0x3F >> following);
    for (int i = 0; i < following; ++i, ++byte) {
        const unsigned char next = byte < text.size() ? static_cast<unsigned char>(text[byte]) : 0;
        // `byte` stays at the unfitting byte, which is then read as a character of its own: E2 41
        // gives U+FFFD and "A". The end of the text counts as 0 and fails here too.
        if (next < low || next > high)
            return Replacement;
        character = character << 6 | (next & 0x3F);
        // Only the second byte has special limits.
        low = 0x80, high = 0xBF;
    }
    return character;
}

void Utf16::AppendCharacter(std::string& text, char32_t c) {
    // Surrogates have no valid UTF-8 form, so halves must be joined before they come here.
    if (c > 0x10FFFF || Utf16::IsFirstHalf(c) || Utf16::IsSecondHalf(c))
        c = Replacement;
    const auto trailing = [c](int shift) { return static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80)
        text += static_cast<char>(c);
    else if (c < 0x800)
        text += {static_cast<char>(0xC0 | c >> 6), trailing(0)};
    else if (c < 0x10000)
        text += {static_cast<char>(0xE0 | c >> 12), trailing(6), trailing(0)};
    else
        text += {static_cast<char>(0xF0 | c >> 18), trailing(12), trailing(6), trailing(0)};
}

std::size_t Utf16::Length(std::string_view text) { return UnitOf(text, text.size()); }

std::size_t Utf16::ByteOf(std::string_view text, std::size_t unit) {
    // One ASCII byte is one unit, so the first `unit` bytes can't lead past the position.
    std::size_t byte = AsciiLength(text.substr(0, unit));
    for (std::size_t units = byte; byte < text.size() && units < unit;) {
        std::size_t next = byte;
        units += UnitsOf(NextCharacter(text, next));
        // The position is inside this character, so its start is returned: in "a", emoji, "b",
        // unit 2 gives byte 1.
        if (units > unit)
            break;
        byte = next;
    }
    return byte;
}

std::size_t Utf16::UnitOf(std::string_view text, std::size_t byte) {
    byte = std::min(byte, text.size());
    std::size_t at = AsciiLength(text.substr(0, byte));
    std::size_t units = at;
    while (at < byte) {
        const char32_t character = NextCharacter(text, at);
        // A character counts only if it ends by `byte`. It is decoded from the whole text, since a
        // cut one would count as U+FFFD.
        if (at <= byte)
            units += UnitsOf(character);
    }
    return units;
}

std::string Utf16::Substring(std::string_view text, std::size_t start, std::size_t length) {
    std::size_t byte = ByteOf(text, start);
    if (byte == text.size() || length == 0)
        return {};
    std::string part;
    // For "a", emoji, "b", start 2 and length 2, ByteOf gives 1, which is unit 1. The emoji is
    // skipped, U+FFFD stands for its second half, and one more unit, "b", follows.
    if (UnitOf(text, byte) != start) {  // The start lies inside a character: its second half.
        NextCharacter(text, byte);
        AppendCharacter(part, Replacement);
        if (length != text.npos)
            --length;
    }
    const std::string_view rest = text.substr(byte);
    std::size_t end = ByteOf(rest, length);
    part += rest.substr(0, end);
    // ByteOf stopped before a character of which only the first half was wanted. A length beyond
    // the end doesn't count as that.
    if (end < rest.size() && UnitOf(rest, end) != length)
        AppendCharacter(part, Replacement);
    return part;
}

std::u16string Utf16::FromUtf8(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (std::size_t byte = 0; byte < text.size();) {
        const char32_t character = NextCharacter(text, byte);
        if (character < 0x10000) {
            units += static_cast<char16_t>(character);
        } else {
            // The upper and lower ten bits of what exceeds 0x10000: U+1F600 gives D83D DE00. The
            // lower ten need no subtraction, as 0x10000 has none of them set.
            units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
            units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
        }
    }
    return units;
}

std::string Utf16::ToUtf8(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t character = units[i];
        if (Utf16::IsFirstHalf(character) && i + 1 < units.size() && Utf16::IsSecondHalf(units[i + 1]))
            character = Joined(character, units[++i]);
        AppendCharacter(text, character);
    }
    return text;
}

bool Utf16::IsUtf8(std::string_view bytes) {
    // After each other character, the next run of ASCII is skipped at once.
    for (std::size_t byte = AsciiLength(bytes); byte < bytes.size(); byte += AsciiLength(bytes.substr(byte))) {
        const std::size_t start = byte;
        // A U+FFFD that the text itself contains is valid.
        if (NextCharacter(bytes, byte) == Replacement && bytes.substr(start, 3) != "\uFFFD")
            return false;
    }
    return true;
}

std::string Utf16::Decode(std::string_view bytes) {
    using namespace std::string_view_literals;
    // Looks for the marks of UTF-32 first: one of them begins with a mark of UTF-16.
    if (bytes.starts_with("\xFF\xFE\0\0"sv))
        return FromUnits<4, false>(bytes.substr(4));
    if (bytes.starts_with("\0\0\xFE\xFF"sv))
        return FromUnits<4, true>(bytes.substr(4));
    if (bytes.starts_with("\xFF\xFE"sv))
        return FromUnits<2, false>(bytes.substr(2));
    if (bytes.starts_with("\xFE\xFF"sv))
        return FromUnits<2, true>(bytes.substr(2));
    if (bytes.starts_with("\xEF\xBB\xBF"sv))
        bytes.remove_prefix(3);
    if (IsUtf8(bytes))
        return std::string(bytes);

    // Writes each character anew, so that invalid bytes come out as U+FFFD and the rest unchanged.
    std::string text;
    for (std::size_t byte = 0; byte < bytes.size();)
        AppendCharacter(text, NextCharacter(bytes, byte));
    return text;
}
