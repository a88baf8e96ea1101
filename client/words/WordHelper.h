#pragma once

#include <string>
#include <string_view>

// Converts texts between ways of writing, one UTF-16 code unit at a time, and to the common form in which word filters compare them.
// Every result is as long as its text.
class WordHelper {
public:
    // The common form: small letters for capitals, ordinary letters and signs for fullwidth ones, digits for symbols of numerals, and
    // simplified characters for traditional ones.
    static char16_t ToSenseWord(char16_t unit);
    static std::u16string ToSenseIllegalWords(std::u16string text);

    // HasNontext: whether there is anything but letters from A to Z, digits, blanks, ideographs and Korean syllables, in any form.
    // RemoveNontext replaces all such characters by U+0001.
    static bool HasNontext(std::u16string_view text);
    static std::u16string RemoveNontext(std::u16string text);

    static std::u16string ToSBC(std::u16string text);  // to fullwidth letters and signs
    static std::u16string ToDBC(std::u16string text);  // from fullwidth letters and signs
    static std::u16string ToSimplifiedChinese(std::u16string text);
    static std::u16string ToTraditionalChinese(std::u16string text);
    static std::u16string TransitionToNumberString(std::u16string text);  // digits in place of symbols for numerals
};
