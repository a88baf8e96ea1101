#include "engine/text/TextLayout.h"
#include "engine/text/ThaiShapes.h"

namespace {

bool IsIn(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

bool IsVowelAbove(char32_t c) { return c == U'ั' || IsIn(c, U'ิ', U'ื') || c == U'็' || c == U'ํ'; }
bool IsVowelBelow(char32_t c) { return IsIn(c, U'ุ', U'ฺ'); }

// Letters that reach up on their right side, where the marks above are, and letters that reach down to the vowels below.
bool IsHigh(char32_t c) { return c == U'ป' || c == U'ฝ' || c == U'ฟ' || c == U'ฬ'; }
bool IsDeep(char32_t c) { return c == U'ฎ' || c == U'ฏ'; }

char32_t LeftOf(char32_t vowel) {
    switch (vowel) {
    case U'ั': return ThaiShapes::Of(0xF710);
    case U'ํ': return ThaiShapes::Of(0xF711);
    case U'็': return ThaiShapes::Of(0xF712);
    default: return ThaiShapes::Of(0xF701) + vowel - U'ิ';
    }
}

char32_t ToneOver(char32_t letter, bool isOnVowel, char32_t tone) {
    if (IsHigh(letter))
        return ThaiShapes::Of(isOnVowel ? 0xF713 : 0xF705) + tone - U'่';
    return isOnVowel ? tone : ThaiShapes::Of(0xF70A) + tone - U'่';
}

}  // namespace

// Chooses the shapes of vowels and tone marks: a tone mark without a vowel under it comes closer to its letter, and
// marks make way for letters that reach up or down. Fonts without such shapes show the usual ones.
void TextLayout::FitThaiMarks() {
    Unit* letter = nullptr;
    bool hasVowel = false;
    for (std::size_t i = 0; i < Units.size(); ++i) {
        Unit& unit = Units[i];
        if (unit.What == Kind::Nothing)
            continue;
        const char32_t c = unit.Character;
        if (unit.What != Kind::Letter || !letter || !(IsVowelAbove(c) || IsVowelBelow(c) || ThaiShapes::IsTone(c))) {
            letter = unit.What == Kind::Letter && IsIn(c, U'ก', U'ฮ') ? &unit : nullptr;
            hasVowel = false;
        } else if (IsVowelAbove(c)) {
            hasVowel = true;
            if (IsHigh(letter->Character))
                ShowAs(unit, LeftOf(c));
        } else if (ThaiShapes::IsTone(c)) {
            const bool isBeforeAm = i + 1 < Units.size() && Units[i + 1].What == Kind::Letter && Units[i + 1].Character == ThaiShapes::Am;
            ShowAs(unit, ToneOver(letter->Character, hasVowel || isBeforeAm, c));
        } else if (IsDeep(letter->Character)) {
            ShowAs(unit, ThaiShapes::Of(0xF718) + c - U'ุ');
        } else if (letter->Character == U'ญ' || letter->Character == U'ฐ') {
            ShowAs(*letter, ThaiShapes::Of(letter->Character == U'ญ' ? 0xF70F : 0xF700));  // without its foot
        }
    }
}
