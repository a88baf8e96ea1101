#pragma once

#include <map>
#include <string>

// The content of a small game that says its version everywhere: in a table, on a sign and in a script.
std::map<std::string, std::string> VersionedGame(const std::string& version);
