#pragma once

#include "client/assets/packs/UIABConfigClass.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Where the pictures of the interface lie: the pack and asset name of each, by kind and id. Each kind of picture has its own table.
class UIConfig {
public:
    using Entry = std::shared_ptr<const UIABConfigClass>;  // null when there is no such picture

    // Throws when a table has two pictures with the same id. Pictures of that table and of later ones can't be found by id then.
    static void LoadUIConfig();
    static void Clear();
    static Entry GetUIConfig(UIConfigTypeEnum kind, int id);  // logs an error when there is none
    static Entry GetUIConfig(int kind, int id) { return GetUIConfig(static_cast<UIConfigTypeEnum>(kind), id); }
    static Entry GetUIConfig(std::string_view assetName);
    static std::string GetUIConfigName(int kind, int id);

private:
    static void LoadUIConfigByName(std::string_view fileName);

    static inline std::vector<std::unordered_map<int, Entry>> configDicList;  // by kind
    // By asset name. Of several pictures with the same name, the first icon, or else the first picture.
    static inline std::unordered_map<std::string, Entry> configDicByName;
};
