#pragma once

#include <string>
#include <string_view>

// Changes texts from one way of writing to another, 16-bit unit by unit, and knows the form in which words are compared that can
// be written in several ways. Every result is as long as its text.
class WordHelper {
public:
    // Of capitals the small letter, of wide letters and signs the narrow one, of a symbol for a numeral its digit, of a
    // traditional character the simplified one.
    static char16_t ToSenseWord(char16_t unit);
    static std::u16string ToSenseIllegalWords(std::u16string text);

    // Whether there is anything but letters from A to Z, digits, blanks, ideographs and Korean syllables, in any form; and the
    // text with U+0001 in place of all that.
    static bool HasNontext(std::u16string_view text);
    static std::u16string RemoveNontext(std::u16string text);

    static std::u16string ToSBC(std::u16string text);  // wide letters and signs in place of narrow ones
    static std::u16string ToDBC(std::u16string text);  // the reverse
    static std::u16string ToSimplifiedChinese(std::u16string text);
    static std::u16string ToTraditionalChinese(std::u16string text);
    static std::u16string TransitionToNumberString(std::u16string text);  // digits in place of symbols for numerals
};
