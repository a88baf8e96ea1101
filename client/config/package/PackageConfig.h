#pragma once

#include "client/config/ApplicationSet.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Which numbered group a build belongs to: the file server's "package.json".
//
//     [{"id": 1, "name": "Meadow", "packages": ["com.hobe.omni", "com.hobe.omni@12"]}]
class PackageConfig {
public:
    struct Group {
        int id = 0;
        std::optional<std::string> name;
        ApplicationSet packages;

        bool HasPackage(std::string_view application) const { return packages.contains(application); }
    };

    // Returns false when something in the file can't be used. Each such fault is logged, and everything else is loaded.
    bool Load(const std::string& path);
    void Clear() { groups.clear(); }

    // Null when the application isn't listed.
    const Group* FindPackage(std::string_view application) const { return FindByApplication(groups, application); }

private:
    std::vector<Group> groups;
};
