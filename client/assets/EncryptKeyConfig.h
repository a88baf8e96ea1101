#pragma once

#include "engine/base/Json.h"

#include <string>
#include <unordered_map>
#include <vector>

// The key with which scripts hide what they store. It comes as a built-in text, which the packing of the content makes;
// it stands in no source file and no log.
class EncryptKeyConfig {
public:
    static EncryptKeyConfig& Instance();

    int GetKey();  // throws in a build without the text

    // A table of keys by id may lie beside the program. The key of this id; the id itself when it has none.
    int RecordEncyptKey(int id);
    void Clear() { m_IdToKey.clear(); }

private:
    bool LoadKeyTable(const std::string& path);
    void FillKeyTable(const std::vector<Json>* list);

    std::unordered_map<int, int> m_IdToKey;
};
