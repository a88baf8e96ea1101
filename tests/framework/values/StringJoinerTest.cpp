/*
 * Checks that appending and replacing change the joiner itself, while ToLower leaves its source
 * alone, and how Replace treats overlaps, ranges and bad arguments.
 */
#include "client/framework/values/StringJoiner.h"

#include "client/framework/values/StringBuilderExtension.h"
#include "engine/base/Errors.h"

#include <gtest/gtest.h>

TEST(StringJoiner, GrowsAndReplacesInPlace) {
    StringJoiner joiner = "ab";
    EXPECT_EQ(&(joiner + 5 + nullptr), &joiner);
    EXPECT_EQ(joiner.ToString(), "ab5");
    EXPECT_EQ(StringJoiner(static_cast<const char*>(nullptr)).Length(), 0);

    const std::string name = StringJoiner("Battle/UI/Main").Replace("/", "_") + '_' + 64;
    EXPECT_EQ(name, "Battle_UI_Main_64");
    // Matches are taken from the left and don't overlap: the first two letters become b, and the
    // third is left over.
    EXPECT_EQ(StringJoiner("aaa").Replace("aa", "b").ToString(), "ba");
    // Ranges count UTF-16 code units. A match that reaches beyond its range isn't replaced.
    EXPECT_EQ(StringJoiner("龙aa龙a").Replace("a", "", 2, 2).ToString(), "龙a龙a");
    EXPECT_EQ(StringJoiner("aaaa").Replace("aa", "b", 1, 1).ToString(), "aaaa");
    // The joiner holds the 3 units of ab5, so 3 units from index 1 would end at 4, beyond the
    // text.
    EXPECT_THROW(joiner.Replace("a", "b", 1, 3), RangeError);
    EXPECT_THROW(joiner.Replace("", "b"), std::invalid_argument);

    const StringJoiner upper = "ÄBC火";
    EXPECT_EQ(upper.ToLower().ToString(), "äbc火");
    EXPECT_EQ(upper.ToString(), "ÄBC火");
    std::string text(100, 'x');
    StringBuilderExtension::Clear(text);
    EXPECT_EQ(text + "a", "a");
}
