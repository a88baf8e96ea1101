#pragma once

#include "engine/base/Json.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// For lists from the file server, which are taken exactly as they should be or not at all. Everything throws a TypeError that
// names the member when it is missing or of another kind.
namespace JsonMembers {

const Json& Get(const Json& object, std::string_view name);  // may be null
int GetInteger(const Json& object, std::string_view name);
std::optional<std::string> FindText(const Json& object, std::string_view name);  // none when it is missing or null
std::span<const Json> GetList(const Json& object, std::string_view name);
std::vector<std::string> GetTexts(const Json& object, std::string_view name);

// Hands over the elements of the list in a file, in order. False from the first one on that raises an error, or when the file
// holds no list; both are logged.
bool ForEachInFile(const std::string& path, const std::function<void(const Json& element)>& read);

}  // namespace JsonMembers
