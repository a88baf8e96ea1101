#pragma once

#include <string_view>

// Tables of Chinese characters for word filters: simplified and traditional forms, readings, and symbols for numerals.
// The forms and readings come from Unicode's data, which LICENSE-Unicode lets everybody use.
class ChineseScriptTable {
public:
    static constexpr char16_t First = 0x4E00, Last = 0x9FA5;
    static constexpr bool Has(char16_t unit) { return unit >= First && unit <= Last; }

    // For each ideograph from First to Last: its form in either script, which may be itself, and the first letter of
    // how it is read in Mandarin, "A" to "Z".
    static const std::u16string_view Simplified, Traditional;
    static const std::string_view PinyinInitials;

    // Symbols, and in the same places the digits that they stand for. The last nine symbols have none.
    static constexpr std::u16string_view nums1 =
        u"⓪①②③④⑤⑥⑦⑧⑨⑴⑵⑶⑷⑸⑹⑺⑻⑼⒈⒉⒊⒋⒌⒍⒎⒏⒐❶❷❸❹❺❻❼❽❾➀➁➂➃➄➅➆➇➈➊➋➌➍➎➏➐➑➒㈠㈡㈢㈣㈤㈥㈦㈧㈨㊀㊁㊂㊃㊄㊅㊆㊇㊈";
    static constexpr std::u16string_view nums2 = u"0123456789123456789123456789123456789123456789123456789123456789";

    // Characters outside the range from First to Last stay as they are.
    static char16_t ToSimplified(char16_t unit);
    static char16_t ToTraditional(char16_t unit);
    static char16_t ToPinyinInitial(char16_t unit);
};
