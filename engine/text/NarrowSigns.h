#pragma once

#include <string_view>

// Chinese fonts have these signs as wide as a Chinese character, and "don’t" would fall apart. So between other letters, texts
// show the narrow signs of a spare font. They ask for them by code points that no text contains. Internal to this folder.
namespace NarrowSigns {

constexpr std::u32string_view Signs = U"‘’‚“”…";
constexpr char32_t First = 0xFDD0;  // means the narrow form of Signs[0]; the others follow
constexpr char32_t Apostrophe = Signs[1];

constexpr bool Includes(char32_t c) { return c >= First && c < First + Signs.size(); }

}  // namespace NarrowSigns
