#pragma once

#include "engine/script/ScriptReference.h"

#include <optional>
#include <string>
#include <string_view>

// Reads tables and other files of "Config/" out of the packs, in the variant for this build and language. The functions
// return nothing when there is no such file. "Without packs" means: when there is no AssetBundleModule.
class ConfigFileLoader {
public:
    std::optional<std::string> LoadConfigFile(std::string_view name, std::string_view extension) const;  // throws without packs
    std::optional<std::string> LoadBytesFromConfigFile(std::string_view name, std::string_view extension) const;
    std::optional<std::string> LoadStringFromConfigFile(std::string_view name, std::string_view extension) const;  // empty without packs
    // Returns the file's text, or an empty one when there is no such file. Unless the text is empty, calls the function with it.
    std::string LoadConfigWithFunc(std::string_view name, const ScriptFunction& function, std::string_view extension) const;
    void RefreshConfigPath() const {}
};
