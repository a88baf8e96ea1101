#include "engine/base/Utf16.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

// Characters of one, two, three, four bytes and again one byte in UTF-8. The emoji takes two UTF-16 code units, the others one.
static const std::string Mixed = "aé风😀b";

TEST(Utf16, CountsAndCutsByUnits) {
    EXPECT_EQ(Utf16::Length(Mixed), 6u);
    EXPECT_EQ(Utf16::Length("plain text of more than eight bytes"), 35u);
    const std::size_t bytes[] = {0, 1, 3, 6, 6, 10, 11, 11};  // of the units 0 to 7
    for (std::size_t unit = 0; unit < 8; ++unit)
        EXPECT_EQ(Utf16::ByteOf(Mixed, unit), bytes[unit]) << unit;
    const std::size_t units[] = {0, 1, 1, 2, 2, 2, 3, 3, 3, 3, 5, 6, 6};  // of the bytes 0 to 12
    for (std::size_t byte = 0; byte < 13; ++byte)
        EXPECT_EQ(Utf16::UnitOf(Mixed, byte), units[byte]) << byte;

    const struct {
        std::size_t Start, Length;
        std::string Part;
    } cases[] = {
        {0, 3, "aé风"},   {1, 4, "é风😀"}, {3, 99, "😀b"}, {2, 2, "风\uFFFD"}, {4, 2, "\uFFFDb"},
        {4, 1, "\uFFFD"}, {6, 1, ""},      {9, 9, ""},     {1, 0, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Utf16::Substring(Mixed, c.Start, c.Length), c.Part) << c.Start << ", " << c.Length;
    EXPECT_EQ(Utf16::FromUtf8(Mixed), u"aé风😀b");
    EXPECT_EQ(Utf16::ToUtf8(u"aé风😀b"), Mixed);
    EXPECT_EQ(Utf16::ToUtf8(u"\xD83D!"), "\uFFFD!");
}

TEST(Utf16, DecodesFilesByTheirMark) {
    const struct {
        std::string Bytes, Text;
    } cases[] = {
        {"plain", "plain"},
        {"\xEF\xBB\xBF风", "风"},
        {"\xFF\xFE\x3D\xD8\0\xDE!\0"s, "😀!"},
        {"\xFE\xFF\x98\xCE"s, "风"},
        {"\xFF\xFE\0\0\0\xF6\1\0"s, "😀"},
        {"\0\0\xFE\xFF\0\0\0!"s, "!"},
        {"\xFF\xFE!\0?"s, "!\uFFFD"},            // cut off
        {"a\xC0\x80"
         "b",
         "a\uFFFD\uFFFD"
         "b"},  // overlong: two bytes for a character that fits into one
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},  // half a surrogate pair
        {"\xF0\x9F\x98", "\uFFFD"},
        {"\xE9!", "\uFFFD!"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Utf16::Decode(c.Bytes), c.Text);
}
