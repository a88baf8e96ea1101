#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

// The 32 layers of scene objects, by number and name.
namespace Layers {

inline constexpr int Default = 0, IgnoredByRays = 2, Water = 4, UI = 5, UI2 = 8, MapObjects = 17;

int Number(std::string_view name);           // -1 when there is none of that name
std::string_view Name(int number);           // empty when it has none

// Returns the mask of all these layers. Unknown names add nothing.
std::uint32_t MaskOfNames(std::initializer_list<std::string_view> names);
// Returns the mask of one layer. -1, the number of an unknown layer, gives bit 31.
constexpr std::uint32_t BitOf(int number) { return 1u << (number & 31); }

}  // namespace Layers
