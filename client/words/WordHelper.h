#pragma once

#include <string>
#include <string_view>

// Converts texts between ways of writing, one UTF-16 code unit at a time, and to the common form in which TrieFilter compares them.
// Every result is as long as its text.
class WordHelper {
public:
    // The common form: small letters for the capitals A to Z, ordinary letters and signs for fullwidth ones, digits for symbols of
    // numerals, and simplified characters for traditional ones.
    static char16_t ToSenseWord(char16_t unit);
    static std::u16string ToSenseIllegalWords(std::u16string text);

    // A character counts as text if its common form is an ordinary space, a letter from a to z, a digit, a Korean syllable, or an
    // ideograph of ChineseScriptTable. HasNontext returns whether there are others. RemoveNontext replaces those by U+0001, which
    // HasNontext ignores.
    static bool HasNontext(std::u16string_view text);
    static std::u16string RemoveNontext(std::u16string text);

    static std::u16string ToSBC(std::u16string text);  // to fullwidth letters and signs
    static std::u16string ToDBC(std::u16string text);  // from fullwidth letters and signs
    static std::u16string ToSimplifiedChinese(std::u16string text);
    static std::u16string ToTraditionalChinese(std::u16string text);
    static std::u16string TransitionToNumberString(std::u16string text);  // digits in place of symbols for numerals
};
