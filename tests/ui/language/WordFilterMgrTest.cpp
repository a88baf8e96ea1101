/*
 * Checks masking, searching, name checks and script-set separators of the word filter, mostly
 * through LuaHelper as scripts call it. The fixtures give the game two JSON tables, one of words
 * and one of ranges of allowed characters, and WordFilterMgr takes them in at Initialize, so tests
 * call that before they expect any word to be found. Fixed cases cover the edges, and the last
 * test compares Filter on random texts with a slow model that spells out the masking rules in
 * plain loops.
 */
#include "client/ui/language/WordFilterMgr.h"

#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/base/Utf16.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Ids run from 1 to the number of cells between commas, so the cells "b", "abc" get [1,2]. A comma
// inside a word would therefore add an id that has no cell.
std::map<std::string, std::string> Tables(const std::string& words, const std::string& from, const std::string& to) {
    const auto ids = [](const std::string& cells) {
        std::string list = "1";
        for (std::size_t i = 2; i <= Split(cells, ',').size(); ++i)
            list += "," + ToText(i);
        return R"({"id": [)" + list + "], ";
    };
    return {{"lua/Config/normal/BadWords.json", ids(words) + R"("string": [)" + words + "]}"},
            {"lua/Config/normal/CodeRanges.json", ids(from) + R"("from": [)" + from + R"(], "to": [)" + to + "]}"}};
}

class GameWithFilter : public GameWithPacks {
protected:
    // Ab and AB differ only in case, and the empty and null cells must not make Initialize fail.
    // The last range holds D83D alone, which is the first UTF-16 half of 😀.
    explicit GameWithFilter(const std::string& words = R"("bc", "Ab", "abc", "AB", "", null, "d.e", "f-g", "aa", "笨蛋", "ÄX")",
                            const std::string& from = R"("0030", "41", "61", "4E00", "D83D")",
                            const std::string& to = R"("0039", "5A", "7a", "9FA5", "D83D")")
        : GameWithPacks(Tables(words, from, to)) {}

    // The text travels as a global, not inside the script, so quotes and broken UTF-8 need no
    // escaping. 35 is the code of '#'.
    std::string Filtered(const std::string& text) {
        State->Globals().Set("text", text);
        return Run("return LuaHelper.FilterWord(text, 35)");
    }
    std::string Has(const std::string& text) {
        State->Globals().Set("text", text);
        return Run("return LuaHelper.HasFilterWord(text)");
    }
};

struct GameWithFaultyTable : GameWithFilter {
    GameWithFaultyTable() : GameWithFilter(R"("b", "abc")", R"("0030", "4G")", R"("0039", "50")") {}
};

}  // namespace

TEST_F(GameWithFilter, FindsAndMasksWords) {
    // These two lines must stay ahead of Initialize: with no ranges loaded each character is
    // refused, while an empty name has none to refuse.
    EXPECT_EQ(Run("return LuaHelper.IsValidName('a')"), "False") << "no character is allowed yet";
    EXPECT_EQ(Run("return LuaHelper.IsValidName('')"), "True");
    EXPECT_TRUE(WordFilterMgr::Instance().Initialize());
    EXPECT_TRUE(WordFilterMgr::Instance().Initialize());
    const struct {
        const char *Text, *Masked, *IsFound;
    } cases[] = {
        {"", "", "False"},
        {"-., 。\t", "-., 。\t", "False"},
        {"a-b", "#-#", "True"},
        {"xaBx", "x##x", "True"},
        {"abcd", "###d", "True"},
        {"aaa", "##a", "True"},
        {"aab ab-ab", "##b ##-##", "True"},
        {"a.b", "#.#", "False"},  // masking skips the full stop between the letters, HasFilterWord doesn't
        {"d.e", "###", "True"},
        {"d e de", "d e de", "False"},
        {"f-g fg", "f-g fg", "False"},
        {"你笨【蛋", "你笨【蛋", "False"},
        {"你笨，蛋😀", "你#，#😀", "True"},
        {"äx\xFF", "##\xEF\xBF\xBD", "True"},
        {"ok\xFF", "ok\xFF", "False"},
    };
    // In "aab ab-ab", masking aa first uses up the second a, so the b behind it stays. Broken
    // UTF-8 turns into U+FFFD only if something was masked; "ok\xFF" comes back byte for byte.
    for (const auto& [text, masked, isFound] : cases) {
        EXPECT_EQ(Filtered(text), masked);
        EXPECT_EQ(Has(text), isFound) << text;
    }
    EXPECT_EQ(Run("return LuaHelper.FilterWord('xAb')"), "x**");
    // The mask is cut to a 16-bit code: 0x10041.8 loses its fraction and its upper bits, which
    // leaves 0x41, 'A'.
    EXPECT_EQ(Run("return LuaHelper.FilterWord('xAb', 0x10041.8)"), "xAA");
    EXPECT_THAT(Run("LuaHelper.FilterWord()"), HasSubstr("invalid arguments to method: VantorFramework.LuaHelper.FilterWord"));
    EXPECT_THAT(Run("LuaHelper.FilterWord('a', 1, 2)"), HasSubstr("invalid arguments to method: VantorFramework.LuaHelper.FilterWord"));

    // Abe has only allowed letters but contains the word Ab. 😀 fails because its second half,
    // DE00, is in no range.
    for (const auto& [name, isValid] :
         {std::pair("Egon7", "True"), {"龙", "True"}, {"Abe", "False"}, {"a b", "False"}, {"é", "False"}, {"😀", "False"}})
        EXPECT_EQ(Run(std::string("return LuaHelper.IsValidName('") + name + "')"), isValid) << name;
}

TEST_F(GameWithFilter, ScriptsNameMoreSeparators) {
    WordFilterMgr::Instance().Initialize();
    const struct {
        const char *Extra, *Text, *Masked;
    } cases[] = {
        {"x", "axb", "#x#"}, {"", "axb", "axb"}, {"0-9\\u0078", "a7xb", "#7x#"}, {"\\]", "a]b", "#]#"}, {"😀", "a😀b", "#😀#"},
    };
    // The extra text is read like the inside of a regex character class, with ranges and escapes.
    // Each call replaces the previous extra: after "x", the empty one makes "axb" pass unmasked
    // again.
    for (const auto& [extra, text, masked] : cases) {
        State->Globals().Set("extra", extra);
        Run("LuaHelper.SetWordFilterPattern(extra)");
        EXPECT_EQ(Filtered(text), masked) << extra;
    }
    // The setter accepts a reversed range silently; the error appears when the filter is next
    // used, and lasts until another pattern is set.
    EXPECT_EQ(Run("return LuaHelper.SetWordFilterPattern('9-0')"), "");
    EXPECT_THAT(Filtered("ab"), HasSubstr("Invalid pattern"));
    EXPECT_THAT(Has("ab"), HasSubstr("Invalid pattern"));
    EXPECT_EQ(Run("return LuaHelper.SetWordFilterPattern(']|.{0,2000}.{0,2000}[\\\\uFFFF')"), "");  // this pattern would take minutes
    EXPECT_THAT(Has("ab"), HasSubstr("given up"));
    Run("LuaHelper.SetWordFilterPattern('')");
    EXPECT_EQ(Filtered("ab"), "##");
}

TEST_F(GameWithFaultyTable, KeepsWhatCameBeforeTheFault) {
    EXPECT_FALSE(WordFilterMgr::Instance().Initialize());
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("4G")));
    // Longer words go first: abc masks three letters and b the last. With b first, the result
    // would be "a#c#".
    EXPECT_EQ(Filtered("abcb"), "####");
    EXPECT_EQ(Run("return LuaHelper.IsValidName('7')"), "True");
    EXPECT_EQ(Run("return LuaHelper.IsValidName('P')"), "True") << "rather any name than none";
}

// Compares the filter with a simple search that goes through the text letter by letter.
TEST_F(GameWithFilter, MasksLikeASimpleSearch) {
    WordFilterMgr::Instance().Initialize();
    const std::u16string separators = u" -，";
    // '#' counts as a separator because letters masked for an earlier word are skipped like one. A
    // full stop is a letter only for a word that contains one.
    const auto isSeparator = [&](char16_t unit, bool keepsDot) {
        return separators.find(unit) != separators.npos || unit == u'#' || (unit == u'.' && !keepsDot);
    };
    // Returns where the word ends if it begins at `at` or behind the separators there, else 0.
    const auto endOf = [&](const std::u16string& text, std::size_t at, const std::u16string& word, bool keepsDot) -> std::size_t {
        std::size_t found = 0;
        for (; at < text.size() && found < word.size(); ++at)
            if (!isSeparator(text[at], keepsDot)) {
                if (Utf16::ToLower(text[at]) != word[found])
                    return 0;
                ++found;
            }
        return found == word.size() ? at : 0;
    };
    const std::u16string letters = u"aAbBcde..- ，x";
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 5000); round > 0; --round) {
        std::u16string text;
        for (int i = Random::Integer(0, 12); i > 0; --i)
            text += letters[static_cast<std::size_t>(Random::Integer(0, static_cast<int>(letters.size())))];
        std::u16string expected = text;
        // Lower case, as endOf lowers only the text, and longest first. The table's other words
        // need letters that the random texts never contain.
        for (const std::u16string word : {u"abc", u"d.e", u"aa", u"ab", u"bc"}) {
            const bool keepsDot = word == u"d.e";
            // The word must occur in the original text, not just in the masked one. In "ad.eb",
            // masking d.e gives "a###b", where a and b would otherwise join up as ab.
            bool isIn = false;
            for (std::size_t at = 0; at < text.size(); ++at)
                isIn |= endOf(text, at, word, keepsDot) > 0;
            if (!isIn)
                continue;
            for (std::size_t at = 0; at < expected.size();) {
                // An end of 0 means no match, so nothing is masked and the search moves on by one
                // unit. After a match it resumes behind the word, which turns "aaa" into "##a".
                const std::size_t end = isSeparator(expected[at], keepsDot) ? 0 : endOf(expected, at, word, keepsDot);
                for (std::size_t i = at; i < end; ++i)
                    if (!isSeparator(expected[i], keepsDot))
                        expected[i] = u'#';
                at = std::max(at + 1, end);
            }
        }
        ASSERT_EQ(WordFilterMgr::Instance().Filter(Utf16::ToUtf8(text), u'#'), Utf16::ToUtf8(expected)) << Utf16::ToUtf8(text);
    }
}
