/*
 * Compares the conversions of characters and texts with fixed pairs, then checks the table of
 * Chinese characters as a whole. Many cases stand at the edges of a range, where a wrong bound
 * would show, or have to stay as they are. The last test walks through the entire table, checks
 * how the two directions fit together, and counts the changes.
 */
#include "client/words/WordHelper.h"

#include "client/words/ChineseScriptTable.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

TEST(WordHelper, KnowsTheFormInWhichWordsAreCompared) {
    // Full-width forms lie 0xFEE0 above ASCII: 0xFF21 becomes 0x41, which is "A", and then "a". By
    // the same step 0xFF00 becomes a space, while 0xFF5F is past the end and stays. 0x4DFF and
    // 0x9FA6 are the neighbours of the Chinese range, and 0xD83D is half of a surrogate pair.
    const std::pair<char16_t, char16_t> cases[] = {
        {u'@', u'@'},           {u'[', u'['},   {u'A', u'a'},   {u'Z', u'z'},     {u'z', u'z'},     {u'7', u'7'},     {u'Ａ', u'a'},
        {u'ａ', u'a'},          {u'Ｚ', u'z'},  {u'０', u'0'},  {u'！', u'!'},    {u'～', u'~'},    {0xFF00, u' '},   {0xFF5F, 0xFF5F},
        {u'\u3000', u'\u3000'}, {u'⓪', u'0'},   {u'①', u'1'},   {u'❾', u'9'},     {u'㈨', u'9'},    {u'⑩', u'⑩'},     {u'㈩', u'㈩'},
        {u'㊀', u'㊀'},         {u'萬', u'万'}, {u'万', u'万'}, {0x4DFF, 0x4DFF}, {0x9FA6, 0x9FA6}, {0xD83D, 0xD83D}, {0xFFFF, 0xFFFF},
    };
    for (const auto& [unit, sense] : cases)
        EXPECT_EQ(WordHelper::ToSenseWord(unit), sense) << std::hex << int{unit};
}

TEST(WordHelper, ChangesWholeTexts) {
    // ToSBC turns a tab into U+FEE9, which is 0xFEE0 + 9, but a space into U+3000. ToDBC leaves
    // U+FF00 alone, unlike ToSenseWord. RemoveNontext replaces unit by unit and keeps the length,
    // so a smiley turns into two \1.
    const struct {
        std::u16string (*Change)(std::u16string);
        const char16_t *Text, *Changed;
    } cases[] = {
        {WordHelper::ToSenseIllegalWords, u"Ｂａd ①萬", u"bad 1万"},
        {WordHelper::RemoveNontext, u"a!b", u"a\1b"},
        {WordHelper::RemoveNontext, u"ＡB 萬힣😀", u"ＡB 萬힣\1\1"},
        {WordHelper::ToSBC, u"a b~\t\x7F\u00E9", u"ａ\u3000ｂ～\uFEE9\x7F\u00E9"},
        {WordHelper::ToDBC, u"ａ\u3000ｂ～\uFF00\uFF5F", u"a b~\uFF00\uFF5F"},
        {WordHelper::ToSimplifiedChinese, u"髮颱 Ａ", u"发台 Ａ"},
        {WordHelper::ToTraditionalChinese, u"发台 Ａ", u"發臺 Ａ"},
        {WordHelper::TransitionToNumberString, u"①⑵⒊❹➄➏㈦ Ａb㊀", u"1234567 Ａb㊀"},
    };
    for (const auto& [change, text, changed] : cases)
        EXPECT_EQ(change(text), changed);

    // The \1 that RemoveNontext writes in place of other units counts as text itself.
    for (const char16_t* const text : {u"", u"abc 123", u"Ａ１萬", u"\1"})
        EXPECT_FALSE(WordHelper::HasNontext(text));
    for (const char16_t* const nontext : {u"a_b", u"a\tb", u"é", u"a\u3000", u"か", u"😀", u"\u9FA6"})
        EXPECT_TRUE(WordHelper::HasNontext(nontext));
}

TEST(ChineseScriptTable, KnowsBothScriptsAndTheReadings) {
    // The two directions aren't inverse: 髮 becomes 发, but 发 becomes 發, as a lookup can give only
    // one traditional form.
    const struct {
        char16_t Character, Simplified, Traditional;
        char Initial;
    } cases[] = {
        {u'一', u'一', u'一', 'Y'}, {u'丁', u'丁', u'丁', 'D'}, {u'七', u'七', u'七', 'Q'}, {u'万', u'万', u'萬', 'W'},
        {u'萬', u'万', u'萬', 'W'}, {u'与', u'与', u'與', 'Y'}, {u'个', u'个', u'個', 'G'}, {u'個', u'个', u'個', 'G'},
        {u'并', u'并', u'并', 'B'}, {u'並', u'并', u'並', 'B'}, {u'併', u'并', u'併', 'B'}, {u'龥', u'龥', u'龥', 'Y'},
        {u'發', u'发', u'發', 'F'}, {u'髮', u'发', u'髮', 'F'}, {u'发', u'发', u'發', 'F'}, {u'臺', u'台', u'臺', 'T'},
        {u'颱', u'台', u'颱', 'T'}, {u'台', u'台', u'臺', 'T'}, {u'幹', u'干', u'幹', 'G'}, {u'干', u'干', u'干', 'G'},
        {u'著', u'着', u'著', 'Z'}, {u'着', u'着', u'著', 'Z'}, {u'們', u'们', u'們', 'M'}, {u'麼', u'麽', u'麼', 'M'},
        {u'后', u'后', u'后', 'H'}, {u'後', u'後', u'後', 'H'}, {u'乾', u'乾', u'乾', 'Q'}, {u'里', u'里', u'里', 'L'},
        {u'么', u'么', u'麼', 'M'},
    };
    for (const auto& [character, simplified, traditional, initial] : cases) {
        EXPECT_EQ(ChineseScriptTable::ToSimplified(character), simplified) << std::hex << int{character};
        EXPECT_EQ(ChineseScriptTable::ToTraditional(character), traditional) << std::hex << int{character};
        EXPECT_EQ(ChineseScriptTable::ToPinyinInitial(character), initial) << std::hex << int{character};
    }
    // Outside the table, the three lookups return the character itself, even the one for the
    // initial.
    for (const char16_t other : {u'A', u'\u3007', u'\u9FA6'}) {
        EXPECT_EQ(ChineseScriptTable::ToSimplified(other), other);
        EXPECT_EQ(ChineseScriptTable::ToTraditional(other), other);
        EXPECT_EQ(ChineseScriptTable::ToPinyinInitial(other), other);
    }
}

// If a pair of a traditional character and its simplified form were missing in the table, the counts at the end would differ.
TEST(ChineseScriptTable, EachCharacterBelongsToOneScriptOrBoth) {
    int simplified = 0, traditional = 0;
    std::map<char16_t, int> formsOf;
    for (char16_t unit = ChineseScriptTable::First; unit <= ChineseScriptTable::Last; ++unit) {
        const char16_t simple = ChineseScriptTable::ToSimplified(unit), full = ChineseScriptTable::ToTraditional(unit);
        // A character may change in one direction at most, and converting a result again must
        // change nothing.
        EXPECT_TRUE(simple == unit || full == unit) << std::hex << int{unit};
        EXPECT_EQ(ChineseScriptTable::ToSimplified(simple), simple) << std::hex << int{unit};
        EXPECT_EQ(ChineseScriptTable::ToTraditional(full), full) << std::hex << int{unit};
        EXPECT_TRUE(ChineseScriptTable::Has(simple) && ChineseScriptTable::Has(full)) << std::hex << int{unit};
        simplified += simple != unit;
        traditional += full != unit;
        // Counts the traditional characters of each simplified one: 發 and 髮 both add to the count
        // of 发, which makes it one of the 94 with several forms.
        if (simple != unit)
            ++formsOf[simple];
    }
    EXPECT_EQ(simplified, 2473);
    EXPECT_EQ(traditional, 2191);
    EXPECT_EQ(std::ranges::count_if(formsOf, [](const auto& forms) { return forms.second > 1; }), 94);
    EXPECT_EQ(ChineseScriptTable::PinyinInitials.size(), ChineseScriptTable::Simplified.size());
    EXPECT_EQ(ChineseScriptTable::PinyinInitials.find_first_not_of("ABCDEFGHJKLMNOPQRSTUWXYZ"), std::string_view::npos);
}
