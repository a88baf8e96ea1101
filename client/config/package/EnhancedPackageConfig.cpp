#include "client/config/package/EnhancedPackageConfig.h"

#include "client/config/json/JsonMembers.h"
#include "engine/base/Errors.h"
#include "engine/device/Device.h"

bool EnhancedPackageConfig::Load(const std::string& path) {
    static constexpr std::string_view AddressKey = "surl";
    productGroups.clear();
    return JsonMembers::ForEachInFile(path, [this](const Json& element) {
        if (!element.IsObject())
            throw TypeError("An element of the list should be an object.");
        if (!element.Find(AddressKey))
            return;
        const std::vector<std::string> packages = JsonMembers::GetTexts(element, "ids");
        productGroups.push_back({JsonMembers::FindText(element, AddressKey).value_or(""), ApplicationSet(packages.begin(), packages.end())});
    });
}

const EnhancedPackageConfig::ProductUrlGroup* EnhancedPackageConfig::FindProductPackage() const {
    return FindByApplication(productGroups, Device::Profile().ApplicationId);
}
