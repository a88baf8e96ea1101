#pragma once

#include "engine/base/OrderedMap.h"

#include <string>
#include <string_view>

// Maps the ids of the game's goods to their ids in the platform's store.
class ProductConfig {
public:
    static ProductConfig& Instance();

    static inline bool hasSeverConfig = false;  // Load has found a table, so payments use it

    // Replaces the table by a file with a JSON object that has a text or number for each id; other values are left out. Returns false,
    // and leaves the table empty, when there is no such object.
    bool Load(const std::string& path);
    void Clear() { productTable.clear(); }

    // Returns the id itself when the table has no text for it, or an empty one.
    std::string GetProductId(std::string_view localId) const;

private:
    ProductConfig() = default;

    OrderedMap<std::string, std::string> productTable;
};
