#pragma once

#include "client/config/json/JsonManager.h"

#include <optional>
#include <string>
#include <string_view>

// JSON files that an application package brings along.
class BundleConfigLoader {
public:
    // Returns nothing when the file is empty or holds null. Throws when there is no such file, or when it is no T.
    template <class T> static std::optional<T> LoadBundleConfig(std::string_view fileName) {
        return JsonManager::Deserialize<T>(ReadText(fileName));
    }

private:
    static std::string ReadText(std::string_view fileName);
};
