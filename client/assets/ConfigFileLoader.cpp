#include "client/assets/ConfigFileLoader.h"

#include "client/assets/packs/AssetBundleModule.h"

std::optional<std::string> ConfigFileLoader::LoadConfigFile(std::string_view name, std::string_view extension) const {
    return AssetBundleModule::GetInst()->LoadConfig(name, extension);
}

std::optional<std::string> ConfigFileLoader::LoadBytesFromConfigFile(std::string_view name, std::string_view extension) const {
    const Ref packs = AssetBundleModule::GetInst();
    return packs ? packs->LoadConfigBytes(name, extension) : std::nullopt;
}

std::optional<std::string> ConfigFileLoader::LoadStringFromConfigFile(std::string_view name, std::string_view extension) const {
    const Ref packs = AssetBundleModule::GetInst();
    return packs ? packs->LoadConfigString(name, extension) : "";
}

std::string ConfigFileLoader::LoadConfigWithFunc(std::string_view name, const ScriptFunction& function, std::string_view extension) const {
    const std::string text = LoadStringFromConfigFile(name, extension).value_or("");
    if (function && !text.empty())
        function(text);
    return text;
}
