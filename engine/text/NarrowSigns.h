#pragma once

#include <string_view>

// Chinese fonts have these as wide as their characters. Between other letters, "don’t" would fall apart: there, texts show the narrow
// ones of a spare font, and ask for them by characters that no text has. Internal to this folder.
namespace NarrowSigns {

constexpr std::u32string_view Signs = U"‘’‚“”…";
constexpr char32_t First = 0xFDD0;  // the narrow one of the first sign
constexpr char32_t Apostrophe = Signs[1];

constexpr bool Includes(char32_t c) { return c >= First && c < First + Signs.size(); }

}  // namespace NarrowSigns
