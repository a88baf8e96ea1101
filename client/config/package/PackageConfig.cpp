#include "client/config/package/PackageConfig.h"

#include "client/config/json/JsonMembers.h"

bool PackageConfig::Load(const std::string& path) {
    groups.clear();
    return JsonMembers::ForEachInFile(path, [this](const Json& element) {
        const std::vector<std::string> packages = JsonMembers::GetTexts(element, "packages");
        groups.push_back({JsonMembers::GetInteger(element, "id"), JsonMembers::FindText(element, "name"),
                          ApplicationSet(packages.begin(), packages.end())});
    });
}
