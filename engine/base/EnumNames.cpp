/*
 * Maps each registered enumeration type to its list of members, which Find searches in order. Only
 * a pointer to the list is kept; registering a type again replaces it.
 */
#include "engine/base/EnumNames.h"

#include <typeindex>
#include <unordered_map>

namespace {

// Being local, the map is constructed at the first call, whichever function makes it.
std::unordered_map<std::type_index, const EnumNames::Members*>& Registered() {
    static std::unordered_map<std::type_index, const EnumNames::Members*> types;
    return types;
}

}  // namespace

void EnumNames::Register(const std::type_info& type, const Members& members) { Registered()[type] = &members; }

std::string_view EnumNames::Find(const std::type_info& type, std::int64_t value) {
    if (const auto found = Registered().find(type); found != Registered().end())
        for (const auto& [name, number] : *found->second)
            if (number == value)
                return name;
    return {};
}
