#include "engine/base/Format.h"

#include "engine/base/DateTime.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Errors.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdint>

namespace {

// The gap between 0 and 5 leaves values such as 3 that belong to no member.
enum class Weather { Sunny, Rainy = 5 };

}  // namespace

TEST(Text, EveryValueHasOneForm) {
    const struct {
        std::string Actual, Expected;
    } cases[] = {
        {ToText(0.1f), "0.1"},
        {ToText(1 / 3.0f), "0.3333333"},
        {ToText(16777216.0f), "1.677722E+07"},
        {ToText(1234567.0f), "1234567"},
        {ToText(0.0001f), "0.0001"},
        {ToText(0.00001f), "1E-05"},
        {ToText(-0.0f), "0"},
        {ToText(1 / 3.0), "0.333333333333333"},
        {ToText(0.1 + 0.2), "0.3"},
        {ToText(1e15), "1E+15"},
        {ToText(NAN), "NaN"},
        {ToText(INT64_MIN), "-9223372036854775808"},
        {ToText(UINT64_MAX), "18446744073709551615"},
        {ToText(true), "True"},
        {ToText(static_cast<const char*>(nullptr)), ""},
        {ToText(Vector2{1334, 751}), "(1334.0, 751.0)"},
        {ToText(Vector3{0.25f, -0.04f, 1e6f}), "(0.3, 0.0, 1000000.0)"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Actual, c.Expected);
}

TEST(Text, EnumerationsShowTheirMembersNames) {
    // This has to come before Register: a type without registered names shows the number of its
    // value.
    EXPECT_EQ(ToText(Weather::Rainy), "5");
    static const EnumNames::Members names = {{"Sunny", 0}, {"Rainy", 5}};
    EnumNames::Register(typeid(Weather), names);
    EXPECT_EQ(ToText(Weather::Rainy), "Rainy");
    // A number without a member still shows as a number after the names are registered.
    EXPECT_EQ(Format("{0}, {1}", Weather::Sunny, Weather(3)), "Sunny, 3");
}

// A placeholder is an index, then an optional width after a comma and an optional form after a
// colon. A positive width fills up on the left, a negative one on the right, and a longer text
// isn't cut. Width counts characters, not bytes: "风" has three bytes but still gets two spaces. In
// "{{{0}}} }}{{" the doubled braces stand for single ones around the 1.
TEST(Format, FillsPlaceholders) {
    const struct {
        std::string Actual, Expected;
    } cases[] = {
        {Format("no place"), "no place"},
        {Format("{1}{0}{1}", "a", 7), "7a7"},
        {Format("{{{0}}} }}{{", 1), "{1} }{"},
        {Format("[{0,4}|{0,-4}|{1,2}]", 12, "long"), "[  12|12  |long]"},
        {Format("{0,3}", "风"), "  风"},
        {Format("[{0}]", nullptr), "[]"},
        {Format("{0} {1} {2}", true, 1.5, Vector2{1, 2}), "True 1.5 (1.0, 2.0)"},
        {Format("{0:00}{1}{2:00}{3}", 1, "D", 100, "H"), "01D100H"},
        {Format("{0:0.00} M/s", 1.5f), "1.50 M/s"},
        {Format("{0:0}", 0.5), "1"},              // rounds a half away from zero
        {Format("{0:0}", -2.5), "-3"},
        {Format("{0:0.00}", 2.675), "2.68"},      // also 2.675, although its double is slightly smaller
        {Format("{0:0.00}", 9.999f), "10.00"},
        {Format("{0:0.00}", -0.001), "0.00"},
        {Format("{0:0.00}", 1e-30), "0.00"},
        {Format("{0:000.0}", 0.04), "000.0"},
        {Format("{0:0.##}|{1:0.##}|{2:#,##0}", 1.5, 2, 1234567), "1.5|2|1,234,567"},
        {Format("{0:F}", 1234.565), "1234.57"},
        {Format("{0:F3} {0:N0}", 1234.5f), "1234.500 1,235"},
        {Format("{0:X}{1:X}{2:X}", 255, 0, 16), "FF010"},
        {Format("{0:x4} {1:X}", 0xABC, -1), "0abc FFFFFFFF"},
        {Format("{0:D3}", -7), "-007"},
        {Format("{0:HH:mm:ss}", DateTime(1, 1, 1, 1, 2, 5)), "01:02:05"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.Actual, c.Expected);
}

// The one argument is 1.5, so index 0 is the last valid one and "{1}" has to fail. The long
// numbers check that a huge width or index is refused and not worked with.
TEST(Format, BadPatternsAreErrors) {
    for (const char* pattern :
         {"{", "}", "{0", "{}", "{a}", "{-1}", "{0,}", "{1}", "{0}}", "{0:0{0}", "{0,999999999}", "{99999999999999}", "{0:Q}", "{0:F2"})
        EXPECT_THROW(Format(pattern, 1.5), FormatError) << pattern;
}

TEST(AnyValue, BecomesAnInteger) {
    const struct {
        AnyValue Value;
        std::int64_t Number;
    } cases[] = {{2.5, 2}, {3.5, 4}, {-2.5f, -2}, {true, 1}, {nullptr, 0}, {" +42\n", 42}, {"-7", -7}, {INT64_MAX, INT64_MAX}};
    for (const auto& c : cases)
        EXPECT_EQ(ToInt64(c.Value), c.Number) << c.Value.TextForm();

    for (const char* text : {"", " ", "1.5", "1,000", "0x10", "+-3", "- 3", "ten"})
        EXPECT_THROW(ToInt32(text), FormatError) << text;
    // The range is checked after rounding: .4 goes down to INT32_MAX, while .5 goes to the even
    // 2147483648, one too many.
    EXPECT_EQ(ToInt32(2147483647.4), INT32_MAX);
    EXPECT_THROW(ToInt32(2147483647.5), OverflowError);
    EXPECT_THROW(ToInt32("2147483648"), OverflowError);
    EXPECT_THROW(ToInt64("9223372036854775808"), OverflowError);
    // 2 to the power of 63 is the first double above the range. INT64_MAX itself rounds to it as a
    // double, so a comparison in doubles must exclude this bound.
    EXPECT_THROW(ToInt64(0x1p63), OverflowError);
    EXPECT_THROW(ToInt64(NAN), OverflowError);
    EXPECT_THROW(ToInt64(UINT64_MAX), OverflowError);
    EXPECT_THROW(ToInt32(Vector2{}), TypeError);

    EXPECT_EQ(ToDouble(" -1.5e3"), -1500);
    EXPECT_THROW(ToDouble("inf"), FormatError);
}

TEST(DateTime, KnowsTheCalendar) {
    const DateTime leapDay(2024, 2, 29, 15, 7, 42, 50);
    EXPECT_EQ(leapDay.Ticks(), 638448160620500000);  // steps of 100 ns since the start of year 1
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), DateTime::TicksTo1970);
    // Days count from Sunday as 0, so 4 is a Thursday.
    EXPECT_EQ(leapDay.DayOfWeek(), 4);
    EXPECT_EQ(leapDay.Date(), DateTime(2024, 2, 29));
    EXPECT_EQ(ToText(leapDay), "02/29/2024 15:07:42");
    EXPECT_EQ(ToText(leapDay, "yyyy-MM-dd HH:mm:ss.ffff"), "2024-02-29 15:07:42.0500");
    // Small mm means minutes even between year and day, and hh is the 12-hour clock: 2024, 07, 29,
    // 03, 07, 42.
    EXPECT_EQ(ToText(leapDay, "yyyymmddhhmmss"), "20240729030742");
    // Midnight is 12 on the 12-hour clock. Quotes and a backslash turn a letter into plain text.
    EXPECT_EQ(ToText(DateTime(2024, 1, 2), "yy/M/d h 'h' \\y"), "24/1/2 12 h y");
    EXPECT_EQ(ToText(DateTime(DateTime::MaxTicks), "yyyy-MM-dd HH:mm:ss.fffffff"), "9999-12-31 23:59:59.9999999");

    EXPECT_THROW(DateTime(2023, 2, 29), RangeError);
    EXPECT_THROW(DateTime(2023, 2, 28, 24), RangeError);
    // 257 is 256 + 1: cut down to a byte before the check, it would pass as a valid 1.
    EXPECT_THROW(DateTime(2023, 257, 1), RangeError);
    EXPECT_THROW(DateTime(2023, 1, 257), RangeError);
    EXPECT_THROW(DateTime(-1), RangeError);
    EXPECT_THROW(DateTime(DateTime::MaxTicks + 1), RangeError);
}
