/*
 * Tests searching, replacing and error messages of regular expressions on UTF-8 texts. A match is
 * a list of groups: number 0 is the whole match, the others are the parts in parentheses, and each
 * has its text with start and length in UTF-16 code units. The later tests make sure that long
 * texts and hopeless patterns come to an end.
 */
#include "engine/base/Pattern.h"

#include "engine/base/Errors.h"
#include "engine/base/Utf16.h"

#include <gtest/gtest.h>

static const Pattern Link("<a href=([^>\\n\\s]+)>(.*?)(</a>)", Pattern::DotMatchesLineBreaks);

TEST(Pattern, FindsLinksAndCountsUnits) {
    // The emoji takes two UTF-16 code units and four bytes, each Chinese character one unit and three bytes.
    const std::string text = "😀风<a href=x>1\n风</a> <a href=full　width>no</a><A href=y>no</A><a href=\"z\"></a><a href=open>";
    const auto links = Link.FindAll(text);
    // The others fail: the wide space counts as white space, <A isn't <a, and the last tag is
    // never closed.
    ASSERT_EQ(links.size(), 2u);
    // Two units for the emoji and one for 风 make 3. The length is 10 for the tag, 3 for the
    // content and 4 for the end tag.
    EXPECT_EQ(links[0][0].Start, 3u);
    EXPECT_EQ(links[0][0].Length, 17u);
    EXPECT_EQ(links[0][1].Text, "x");
    EXPECT_EQ(links[0][2].Text, "1\n风");
    EXPECT_EQ(links[0][2].Start, 13u);
    EXPECT_EQ(links[0][2].Length, 3u);
    EXPECT_EQ(links[1][1].Text, "\"z\"");
    EXPECT_EQ(links[1][2].Length, 0u);
    for (const auto& link : links)
        for (const auto& group : link)
            EXPECT_EQ(Utf16::Substring(text, group.Start, group.Length), group.Text);
    EXPECT_TRUE(Pattern("<a>(.*?)</a>").FindAll("<a>\n</a>").empty()) << "a dot stops at line breaks unless told otherwise";
}

TEST(Pattern, ReplacesEachMatchAtItsPlace) {
    const auto bracket = [](const Pattern::Match& match) { return "[" + std::string(match[0].Text) + "]"; };
    const auto nothing = [](const Pattern::Match&) { return std::string(); };
    EXPECT_EQ(Pattern("(color=#[a-f0-9]{6,8})", Pattern::IgnoreCase).Replace("风<COLOR=#FF00aa>é</color><color=#12345>", bracket),
              "风<[COLOR=#FF00aa]>é</color><color=#12345>");
    // An empty match must not hold up the search: there is one before a, one after x and one at
    // the end.
    EXPECT_EQ(Pattern("x*").Replace("axb", bracket), "[]a[x][]b[]");
    EXPECT_EQ(Pattern("[😀]").Replace("a😀b", nothing), "ab") << "both halves go";
    EXPECT_EQ(Pattern("x").Replace("", nothing), "");

    const Pattern separators("[~`!@#$%^&*()_\\-+=|\\':;?/>.<, \\[\\]\\{\\}\\t\\\\\\n\\r\\u3000（），、·。！￥《》？；：‘’“”\"]");
    EXPECT_EQ(separators.Replace("a~`!@#$%^&*()_-+=|':;?/>.<, []{}\t\\\n\r　（），、·。！￥《》？；：‘’“”\"u30风", nothing), "au30风");
}

TEST(Pattern, TakesTextsOfAnyLength) {
    const std::string longText(3'000'000, 'x');
    EXPECT_EQ(Link.FindAll("<a href=a>" + longText + "</a>").at(0)[2].Length, longText.size());
    EXPECT_FALSE(Link.IsIn("<a href=a>" + longText));
    EXPECT_TRUE(Pattern("^(?:x|y)+").IsIn(longText.substr(0, 100'000)));
    // This makes 100,000 tags without an end. Searching the rest for each would take some 50
    // billion steps.
    std::string open;
    while (open.size() < 1'000'000)
        open += "<a href=x>";
    EXPECT_FALSE(Link.IsIn(open)) << "not one look at the whole rest for each tag";
    // Patterns that would search forever throw an error.
    EXPECT_THROW(Pattern("^(x+)+$").IsIn(longText.substr(0, 100) + "!"), std::runtime_error);
    // \K moves the start of the match. Used inside a lookaround, it can leave a search without
    // progress.
    for (const char* const foundForEver : {"(?=.(?1))|(\\K)", "(?<=(?1).)|x(\\K)"})
        EXPECT_THROW(Pattern(foundForEver).FindAll("abc"), std::runtime_error) << foundForEver;
}

TEST(Pattern, SaysWhatIsWrongWithOne) {
    try {
        Pattern("a[b");
        FAIL();
    } catch (const FormatError& error) {
        EXPECT_STREQ(error.what(), "Invalid pattern \"a[b\" at 3: missing terminating ] for character class");
    }
}
