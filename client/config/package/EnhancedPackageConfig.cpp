/*
 * Turns the elements of a JSON file into pairs of an address and a set of applications, and picks
 * the pair for the running application's id.
 */
#include "client/config/package/EnhancedPackageConfig.h"

#include "client/config/json/JsonMembers.h"
#include "engine/device/Device.h"

bool EnhancedPackageConfig::Load(const std::string& path) {
    static constexpr std::string_view AddressKey = "surl";
    // A second Load replaces the groups, so a pointer from FindProductPackage must not be kept
    // across it.
    productGroups.clear();
    return JsonMembers::ForEachInFile(path, [this](const JsonMembers& element) {
        if (!element.Has(AddressKey))
            return;
        const std::vector<std::string> packages = element.GetTexts("ids");
        productGroups.push_back({element.GetAddress(AddressKey), ApplicationSet(packages.begin(), packages.end())});
    });
}

const EnhancedPackageConfig::ProductUrlGroup* EnhancedPackageConfig::FindProductPackage() const {
    return FindByApplication(productGroups, Device::Profile().ApplicationId);
}
