#pragma once

#include <cstdint>
#include <string_view>

// Programs as the graphics device has made them of their texts, kept in the data folder: the next start takes them from
// there in a fraction of the time. What is missing, damaged, of another driver or of another text is left out, and
// replaced when the program is kept again. A disk that is full only means that they are made anew.
namespace StoredPrograms {

// Each text of a program is known by its name and what is defined for it. True: the program can be used as if it were linked.
bool Take(std::uint32_t program, std::string_view name, std::string_view defines, std::string_view text);
void Keep(std::uint32_t program, std::string_view name, std::string_view defines, std::string_view text);

}  // namespace StoredPrograms
