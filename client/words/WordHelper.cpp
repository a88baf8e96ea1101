/*
 * Converts texts one UTF-16 code unit at a time, so that different ways to write a character
 * compare as equal. Each conversion puts exactly one unit in place of another, so lengths and
 * positions stay the same; TrieFilter relies on this to cut its matches out of the unconverted
 * text.
 */
#include "client/words/WordHelper.h"

#include "client/words/ChineseScriptTable.h"

#include <algorithm>
#include <utility>

namespace {

// The difference between the code of a fullwidth character and that of its ordinary form.
constexpr char16_t ToWide = 0xFEE0;
constexpr char16_t SmallLetter = 0x20;
constexpr char16_t NoText = 1;

constexpr bool IsIn(char16_t unit, char16_t first, char16_t last) { return first <= unit && unit <= last; }

char16_t ToDigit(char16_t unit) {
    const std::size_t place = ChineseScriptTable::nums1.find(unit);
    // This one comparison covers both symbols without a digit, which lie beyond the end of nums2,
    // and units that aren't found, as npos is larger still. "③" is at place 3 and gives "3".
    return place < ChineseScriptTable::nums2.size() ? ChineseScriptTable::nums2[place] : unit;
}

bool IsNontext(char16_t unit) {
    // Judging the converted form lets a fullwidth "Ａ" or a "③" pass as text, while "!" doesn't.
    const char16_t sense = WordHelper::ToSenseWord(unit);
    return !(sense <= NoText || sense == ' ' || IsIn(sense, '0', '9') || IsIn(sense, 'a', 'z') || ChineseScriptTable::Has(sense) ||
             IsIn(sense, 0xAC00, 0xD7AF));
}

std::u16string Changed(std::u16string text, auto change) {
    std::ranges::transform(text, text.begin(), change);
    return text;
}

}  // namespace

char16_t WordHelper::ToSenseWord(char16_t unit) {
    // Setting this bit turns "A", 0x41, into "a", 0x61. The bounds below build on each other, so
    // the order of the tests matters.
    if (unit < 0x2460)
        return IsIn(unit, 'A', 'Z') ? unit | SmallLetter : unit;
    if (unit <= 0x3228)
        return ToDigit(unit);
    if (unit < 0xFF00)
        return ChineseScriptTable::ToSimplified(unit);
    // The recursion is one step deep: the difference leads to 0x20 to 0x7E, which the first test
    // handles. A fullwidth "Ａ", 0xFF21, becomes 0x41 and then 0x61.
    return unit <= 0xFF5E ? ToSenseWord(unit - ToWide) : unit;
}

std::u16string WordHelper::ToSenseIllegalWords(std::u16string text) { return Changed(std::move(text), ToSenseWord); }

bool WordHelper::HasNontext(std::u16string_view text) { return std::ranges::any_of(text, IsNontext); }

std::u16string WordHelper::RemoveNontext(std::u16string text) {
    // The units are overwritten, not taken out, so the text keeps its length. IsNontext accepts
    // NoText, so HasNontext is false for the result.
    std::ranges::replace_if(text, IsNontext, NoText);
    return text;
}

std::u16string WordHelper::ToSBC(std::u16string text) {
    // The space needs its own case, since adding ToWide would give 0xFF00 instead of U+3000. ToDBC
    // has the matching exception for the way back.
    return Changed(std::move(text), [](char16_t unit) -> char16_t { return unit == ' ' ? u'\u3000' : unit < 0x7F ? unit + ToWide : unit; });
}

std::u16string WordHelper::ToDBC(std::u16string text) {
    return Changed(std::move(text), [](char16_t unit) -> char16_t {
        return unit == u'\u3000' ? ' ' : IsIn(unit, 0xFF01, 0xFF5E) ? unit - ToWide : unit;
    });
}

std::u16string WordHelper::ToSimplifiedChinese(std::u16string text) { return Changed(std::move(text), ChineseScriptTable::ToSimplified); }
std::u16string WordHelper::ToTraditionalChinese(std::u16string text) { return Changed(std::move(text), ChineseScriptTable::ToTraditional); }
std::u16string WordHelper::TransitionToNumberString(std::u16string text) { return Changed(std::move(text), ToDigit); }
