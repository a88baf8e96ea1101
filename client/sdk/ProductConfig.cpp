#include "client/sdk/ProductConfig.h"

#include "client/config/json/JsonManager.h"

ProductConfig& ProductConfig::Instance() {
    static ProductConfig instance;
    return instance;
}

bool ProductConfig::Load(const std::string& path) {
    Clear();
    auto table = JsonManager::DeserializeFile<OrderedMap<std::string, std::string>>(path);
    hasSeverConfig = table.has_value();
    if (table)
        productTable = *std::move(table);
    return hasSeverConfig;
}

std::string ProductConfig::GetProductId(std::string_view localId) const {
    const auto found = productTable.find(localId);
    return std::string(found == productTable.end() || found->second.empty() ? localId : found->second);
}
