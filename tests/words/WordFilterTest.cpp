/*
 * Puts the same words and texts through three filters, whose answers differ where words overlap:
 * the fast filter can leave out words that the others find, the hash filter goes by length before
 * place, and the trie filter by place before length. Ask turns the answers for the fixed cases
 * into one string each. For random texts, PlainSearch gives the full list of occurrences to
 * compare with. The other tests cover words that are refused or ignored, and words added during a
 * walk.
 */
#include "client/words/FastFilter.h"
#include "client/words/HashFilter.h"
#include "client/words/TrieFilter.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/base/Utf16.h"
#include "tests/Fuzz.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using Words = std::vector<std::u16string>;

Words In(auto&& found) {
    Words words;
    for (const std::u16string& word : found)
        words.push_back(word);
    return words;
}

// Returns what a filter with these words finds in a text: the first word, all words, and the masked text.
template <class Filter> std::string Ask(std::string_view words, std::string_view text) {
    Filter filter;
    for (const std::string& word : Split(words, ' '))
        filter.AddKey(Utf16::FromUtf8(word));
    const std::u16string units = Utf16::FromUtf8(text);
    const std::u16string first = filter.FindOne(units);
    // An empty first word means that none was found, and HasBadWord has to agree with that.
    EXPECT_EQ(filter.HasBadWord(units), !first.empty()) << words << " in " << text;
    // Without a match, first is empty and no word follows, so the text "ad" gives ";; ad". The
    // word "ab" in "xabcx" gives "ab; ab; x**cx".
    std::u16string answer = first + u";";
    for (const std::u16string& word : In(filter.FindAll(units)))
        answer += u" " + word;
    return Utf16::ToUtf8(answer + u"; " + filter.Replace(units, '*'));
}

// Returns each occurrence of a word in a text, sorted by its start and then by its length.
Words PlainSearch(const Words& words, std::u16string_view text) {
    Words found;
    // The loops already yield the order: "ab" and "b" in "abab" give ab, b, ab, b. A word that was
    // given twice is still found once at each place, and an empty word never, as lengths begin at
    // 1.
    for (std::size_t start = 0; start < text.size(); ++start)
        for (std::size_t length = 1; start + length <= text.size(); ++length)
            if (std::ranges::count(words, text.substr(start, length)))
                found.emplace_back(text.substr(start, length));
    return found;
}

}  // namespace

// In the first case, the hash filter takes the shorter "c" first, and once that is masked, "abc"
// no longer occurs: the result is "ab*". A smiley fills two UTF-16 units and so becomes two
// asterisks.
TEST(WordFilters, FindWhatTheyAreMeantTo) {
    const struct {
        const char *Words, *Text, *Fast, *Hash, *Trie;
    } cases[] = {
        {"abc c", "abc", "abc; abc; ***", "c; c abc; ab*", "abc; abc c; ***"},
        {"ab abc", "abcab", "ab; ab ab; **c**", "ab; ab ab abc; **c**", "ab; ab abc ab; *****"},
        {"ab abcd", "xabcx", "ab; ab; x**cx", "ab; ab; x**cx", "ab; ab; x**cx"},
        {"ab bc", "abc", "ab; ab; **c", "ab; ab bc; **c", "ab; ab bc; **c"},
        {"b ab", "abab", "ab; ab ab; ****", "b; b b ab ab; a*a*", "ab; ab b ab b; ****"},
        {"aa", "aaa", "aa; aa; **a", "aa; aa aa; **a", "aa; aa aa; **a"},
        {"ab ca", "abcab", "ab; ab ca; ****b", "ab; ab ca ab; **c**", "ab; ab ca ab; ****b"},
        {"ab cd", "ad", ";; ad", ";; ad", ";; ad"},
        {"abc bd", "abd", ";; abd", "bd; bd; a**", "bd; bd; a**"},
        {"abc bd", "xbd", "bd; bd; x**", "bd; bd; x**", "bd; bd; x**"},
        {"abcd", "abc", ";; abc", ";; abc", ";; abc"},
        {"ab", "", ";; ", ";; ", ";; "},
        {"**", "**", "**; **; **", "**; **; **", "**; **; **"},
        {"😀", "a😀", "😀; 😀; a**", "😀; 😀; a**", "😀; 😀; a**"},
        // Only the trie filter knows other ways to write a word, and says how it is written in the text.
        {"ab", "ABab", "ab; ab; AB**", "ab; ab; AB**", "AB; AB ab; ****"},
        {"Ａ１", "a①", ";; a①", ";; a①", "a①; a①; **"},
        {"萬", "万一", ";; 万一", ";; 万一", "万; 万; *一"},
    };
    for (const auto& [words, text, fast, hash, trie] : cases) {
        EXPECT_EQ(Ask<FastFilter>(words, text), fast) << words << " in " << text;
        EXPECT_EQ(Ask<HashFilter>(words, text), hash) << words << " in " << text;
        EXPECT_EQ(Ask<TrieFilter>(words, text), trie) << words << " in " << text;
    }
    EXPECT_EQ(FastFilter().FindOne(u"a"), u"");
    EXPECT_FALSE(HashFilter().HasBadWord(u"a"));
    EXPECT_EQ(TrieFilter().Replace(u"a"), u"a");
}

TEST(WordFilters, RefuseOrIgnoreWordsThatCannotBe) {
    FastFilter fast;
    // Sixteen units are the most that the fast filter takes; one more makes AddKey throw.
    fast.AddKey(u"0123456789abcdef");
    try {
        fast.AddKey(u"0123456789abcdefg");
        FAIL() << "it is too long";
    } catch (const RangeError& error) {
        EXPECT_STREQ(error.what(), "参数最大16个字符");
    }
    EXPECT_THROW(fast.AddKey(u""), RangeError);
    EXPECT_EQ(fast.FindOne(u"x0123456789abcdefg"), u"0123456789abcdef");

    HashFilter hash;
    TrieFilter trie;
    // These two filters take an empty word without an error, but must not find it in a text.
    hash.AddKey(u"");
    trie.AddKey(u"");
    trie.AddKey(std::u16string(300'000, 'x'));  // destroying so long a word mustn't overflow the stack
    EXPECT_FALSE(hash.HasBadWord(u"text"));
    EXPECT_FALSE(trie.HasBadWord(u"text"));
}

TEST(WordFilters, SeeWordsThatComeWhileSomebodyWalksThroughAText) {
    HashFilter filter;
    filter.AddKey(u"b");
    const HashFilter::Matches matches = filter.FindAll(u"abab");
    HashFilter::Matches::Iterator match = matches.begin();
    EXPECT_EQ(*match, u"b");
    filter.AddKey(u"a");  // the iterator has passed the first "a" of the text already
    filter.AddKey(u"bab");
    // The walk stands at the "b" at index 1. It goes on with the single units at 2 and 3, and then
    // with length 3, where "bab" starts at 1.
    EXPECT_EQ(*++match, u"a");
    EXPECT_EQ(*++match, u"b");
    EXPECT_EQ(*++match, u"bab");
    EXPECT_TRUE(++match == matches.end());
    EXPECT_EQ(In(matches), (Words{u"a", u"b", u"a", u"b", u"bab"}));
}

TEST(WordFilters, FindWhatAPlainSearchFinds) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const auto number = [&random](int least, int most) { return std::uniform_int_distribution(least, most)(random); };
    const auto text = [&number](int least, int most) {
        std::u16string letters(number(least, most), ' ');
        std::ranges::generate(letters, [&] { return static_cast<char16_t>('a' + number(0, 2)); });
        return letters;
    };
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round; --round) {
        Words words(number(0, 8));
        std::ranges::generate(words, [&] { return text(1, 5); });
        FastFilter fast;
        HashFilter hash;
        TrieFilter trie;
        for (const std::u16string& word : words) {
            fast.AddKey(word);
            hash.AddKey(word);
            trie.AddKey(word);
        }
        const std::u16string searched = text(0, 30);
        Words expected = PlainSearch(words, searched);
        SCOPED_TRACE(round);
        ASSERT_EQ(trie.FindAll(searched), expected);
        ASSERT_EQ(trie.HasBadWord(searched), !expected.empty());
        // The fast filter is only checked for false finds, as it can miss words: of "ab" and "bc"
        // in "abc" it gives just "ab".
        for (const std::u16string& word : fast.FindAll(searched))
            ASSERT_TRUE(std::ranges::count(expected, word));
        // The stable sort keeps equally long words in the order of their places, as the hash
        // filter lists them: ab, b, ab, b becomes b, b, ab, ab. The trie filter has to be compared
        // before this.
        std::ranges::stable_sort(expected, {}, &std::u16string::size);
        ASSERT_EQ(In(hash.FindAll(searched)), expected);
        ASSERT_EQ(hash.HasBadWord(searched), !expected.empty());
        // The hash filter and the trie filter find no word in a text that they have masked.
        ASSERT_FALSE(hash.HasBadWord(hash.Replace(searched, '*')));
        ASSERT_FALSE(trie.HasBadWord(trie.Replace(searched)));
    }
}
