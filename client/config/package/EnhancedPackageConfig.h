#pragma once

#include "client/config/ApplicationSet.h"

#include <string>
#include <string_view>
#include <vector>

// Reads the file server's "package_config.json", which names the address of each build's table of goods. Elements without "surl" are for
// scripts, which get the file's text from LuaHelper.
//
//     [{"surl": "goods/meadow.json", "ids": ["com.hobe.omni"]}]
class EnhancedPackageConfig {
public:
    struct ProductUrlGroup {
        std::string productUrl;  // a whole web address, or one below the file server's
        ApplicationSet packages;

        bool HasPackage(std::string_view application) const { return packages.contains(application); }
    };

    // Returns false when something in the file can't be used. Each such fault is logged, and everything else is loaded.
    bool Load(const std::string& path);

    // Returns the group that is for the running build, or null.
    const ProductUrlGroup* FindProductPackage() const;

private:
    std::vector<ProductUrlGroup> productGroups;
};
