/*
 * Rebuilds the list of groups from a JSON file. Load clears the list first, so pointers from
 * FindPackage don't outlast it.
 */
#include "client/config/package/PackageConfig.h"

#include "client/config/json/JsonMembers.h"

bool PackageConfig::Load(const std::string& path) {
    groups.clear();
    return JsonMembers::ForEachInFile(path, [this](const JsonMembers& group) {
        const std::vector<std::string> packages = group.GetTexts("packages");
        groups.push_back({group.GetInteger("id"), group.FindText("name"), ApplicationSet(packages.begin(), packages.end())});
    });
}
