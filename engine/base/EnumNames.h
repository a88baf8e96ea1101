#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

// Names of the members of registered enumerations, for their text form. Class registration fills it.
namespace EnumNames {

using Members = std::vector<std::pair<std::string, std::int64_t>>;

// The list must live as long as the program.
void Register(const std::type_info& type, const Members& members);

// Empty when the type is not registered or the value has no name. Of two names for one value, the first.
std::string_view Find(const std::type_info& type, std::int64_t value);

}  // namespace EnumNames
