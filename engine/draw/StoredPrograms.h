#pragma once

#include <cstdint>
#include <string_view>

// A cache of compiled shader programs in the folder Folders::Programs: the next start loads them in a fraction of the time.
// Programs that are damaged, or were made by another driver or from another text, aren't loaded, and are replaced when the
// program is kept again. A program that can't be written, as when the disk is full, is compiled anew at each start.
namespace StoredPrograms {

// A program is found by its name and #defines. Take returns true when it has loaded the program, which can then be used
// like a linked one.
bool Take(std::uint32_t program, std::string_view name, std::string_view defines, std::string_view text);
void Keep(std::uint32_t program, std::string_view name, std::string_view defines, std::string_view text);

}  // namespace StoredPrograms
