/*
 * Keeps one table of store ids for the whole program, filled by Load and read by GetProductId.
 */
#include "client/sdk/ProductConfig.h"

#include "client/config/json/JsonMembers.h"

ProductConfig& ProductConfig::Instance() {
    static ProductConfig instance;
    return instance;
}

bool ProductConfig::Load(const std::string& path) {
    // The old table and flag go first, because the function below runs only for a readable object:
    // after a failed load, nothing of them remains.
    Clear();
    hasSeverConfig = false;
    JsonMembers::ReadFile(path, [this](const JsonMembers& table) {
        productTable = table.FindAllTexts();
        hasSeverConfig = true;
    });
    return hasSeverConfig;
}

std::string ProductConfig::GetProductId(std::string_view localId) const {
    const auto found = productTable.find(localId);
    return std::string(found == productTable.end() || found->second.empty() ? localId : found->second);
}
