#pragma once

#include "client/config/ApplicationSet.h"

#include <string>
#include <string_view>
#include <vector>

// Where a build's table of goods lies: the file server's "package_config.json". Elements without an address are for the
// scripts, which read the same file.
//
//     [{"surl": "goods/meadow.json", "ids": ["com.hobe.omni"]}]
class EnhancedPackageConfig {
public:
    struct ProductUrlGroup {
        std::string productUrl;  // a whole web address, or one below the file server's
        ApplicationSet packages;

        bool HasPackage(std::string_view application) const { return packages.contains(application); }
    };

    // False, with error lines, when something in the file can't be used. Everything else is there.
    bool Load(const std::string& path);

    // The group of the running build, or null when it has no such table.
    const ProductUrlGroup* FindProductPackage() const;

private:
    std::vector<ProductUrlGroup> productGroups;
};
