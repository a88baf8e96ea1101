#pragma once

#include "engine/base/OrderedMap.h"

#include <string>
#include <string_view>

// What the platform's store calls the game's goods.
class ProductConfig {
public:
    static ProductConfig& Instance();

    static inline bool hasSeverConfig = false;  // the table came from the server, so it counts

    // A JSON object with a text for each id, in place of what was there; an id with anything else is left out. False when there is
    // no such object, and nothing is there then.
    bool Load(const std::string& path);
    void Clear() { productTable.clear(); }

    // The id itself where the table has nothing for it.
    std::string GetProductId(std::string_view localId) const;

private:
    ProductConfig() = default;

    OrderedMap<std::string, std::string> productTable;
};
