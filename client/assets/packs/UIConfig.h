#pragma once

#include "client/assets/packs/UIABConfigClass.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Where the pictures of the interface lie: tables by kind and number, out of the packs.
class UIConfig {
public:
    using Entry = std::shared_ptr<const UIABConfigClass>;  // null when there is no such picture

    // Throws when a table has two pictures with the same id. That table and the ones after it are missing then.
    static void LoadUIConfig();
    static void Clear();
    static Entry GetUIConfig(UIConfigTypeEnum kind, int id);  // a missing one is an error line
    static Entry GetUIConfig(int kind, int id) { return GetUIConfig(static_cast<UIConfigTypeEnum>(kind), id); }
    static Entry GetUIConfig(std::string_view assetName);
    static std::string GetUIConfigName(int kind, int id);

private:
    static void LoadUIConfigByName(std::string_view fileName);

    static inline std::vector<std::unordered_map<int, Entry>> configDicList;  // by kind
    static inline std::unordered_map<std::string, Entry> configDicByName;     // by asset; the first one of a name, icons before others
};
