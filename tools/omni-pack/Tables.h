#pragma once

#include "engine/base/Json.h"

#include <string>
#include <string_view>

// What the client itself reads of the game's tables. All other tables and columns are the scripts' own.
namespace Tables {

inline constexpr std::string_view ClientVersion = "lua/Config/client/client.json.bytes";

// Returns what the client couldn't read in the table with this path, with column and row; an empty text when all is right.
std::string FaultIn(std::string_view path, const Json& table);

// Whether a server list with these limits lets a client of this version in.
bool LetsIn(const Json& serverList, std::string_view version);

}  // namespace Tables
