#pragma once

// Thai vowels and tones make way for each other, and fonts have further shapes for that. They have them at F700 to F71A, where other
// fonts have pictures: so they are asked for by characters of the Thai block that nothing else has. Internal to this folder.
namespace ThaiShapes {

constexpr char32_t First = 0xE60, Last = 0xE7A;
constexpr char32_t InFonts = 0xF700;  // the first one

constexpr char32_t Of(char32_t inFonts) { return inFonts - InFonts + First; }

constexpr bool IsTone(char32_t c) { return c >= U'่' && c <= U'์'; }
// Those on a letter alone are lower.
constexpr bool IsToneOverVowel(char32_t c) { return IsTone(c) || (c >= Of(0xF713) && c <= Of(0xF717)); }
constexpr char32_t LowTone = Of(0xF70A);

// A ring over the letter before it, and a letter behind it.
constexpr char32_t Am = U'ำ';

}  // namespace ThaiShapes
