#pragma once

// Thai vowels and tone marks make way for each other, and fonts have alternative glyphs for that. Fonts have them at
// U+F700 to U+F71A, where other fonts have pictures: so texts ask for them by code points of the Thai block that
// nothing else uses. Internal to this folder.
namespace ThaiShapes {

constexpr char32_t First = 0xE60, Last = 0xE7A;
constexpr char32_t InFonts = 0xF700;  // the code point that fonts have for First

constexpr char32_t Of(char32_t inFonts) { return inFonts - InFonts + First; }

constexpr bool IsTone(char32_t c) { return c >= U'่' && c <= U'์'; }
// Whether a tone mark stands over a vowel. Over a letter alone, tone marks are lower and have other code points.
constexpr bool IsToneOverVowel(char32_t c) { return IsTone(c) || (c >= Of(0xF713) && c <= Of(0xF717)); }
constexpr char32_t LowTone = Of(0xF70A);

// A vowel that is written as a ring over the letter before it and a letter behind that.
constexpr char32_t Am = U'ำ';

}  // namespace ThaiShapes
