#pragma once

#include "engine/base/Json.h"

#include <string>
#include <string_view>

// Checks of some files that the client itself reads, such as the tables of texts, pictures and sounds.
namespace Tables {

inline constexpr std::string_view ClientVersion = "lua/Config/client/client.json.bytes";

// Returns what is wrong with the table at this path. Empty when nothing is, and for tables that aren't checked.
std::string FaultIn(std::string_view path, const Json& table);

// Whether a server list lets a client of this version in, by its version_min and version_max.
bool LetsIn(const Json& serverList, std::string_view version);

}  // namespace Tables
