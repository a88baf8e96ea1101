#pragma once

#include "engine/base/Json.h"

#include <string>
#include <unordered_map>
#include <vector>

// The key with which scripts encrypt the data that they store. omni-pack puts it among the built-in resources, as a text. It must never
// be in a source file or in the log.
class EncryptKeyConfig {
public:
    static EncryptKeyConfig& Instance();

    int GetKey();  // throws in a build without this text

    // Returns the key with this id from a table that may lie beside the program; the id itself when there is no such table or key.
    int RecordEncyptKey(int id);
    void Clear() { m_IdToKey.clear(); }

private:
    bool LoadKeyTable(const std::string& path);
    void FillKeyTable(const std::vector<Json>* list);

    std::unordered_map<int, int> m_IdToKey;
};
