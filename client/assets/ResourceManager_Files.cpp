// Tables and scripts out of the packs, and texts and pictures that are built in.
#include "client/assets/ResourceManager.h"

#include "client/assets/ConfigFileLoader.h"
#include "client/assets/MD5Job.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/pack/TextAsset.h"
#include "engine/script/ErrorHints.h"

namespace {

constexpr std::string_view TableEnding = ".json";

using Bytes = std::optional<std::vector<std::uint8_t>>;

// Scripts get bytes as a list.
template <auto Load> Bytes BytesForScripts(std::string_view name) {
    const auto text = Load(name);
    // An empty file becomes an empty list, which scripts can tell from the nothing that a missing
    // file gives.
    return text ? Bytes(std::in_place, text->begin(), text->end()) : std::nullopt;
}

}  // namespace

const ConfigFileLoader& ResourceManager::GetConfigFileLoader() {
    // Made at the first call and shared by all later ones. Reset doesn't touch it.
    static const ConfigFileLoader loader;
    return loader;
}

std::optional<std::string> ResourceManager::LoadConfig(std::string_view name) {
    auto text = GetConfigFileLoader().LoadStringFromConfigFile(name, TableEnding);
    // Only leaves a hint: the caller still gets nothing and has to check for it. LoadConfigBytes
    // leaves no such hint.
    if (!text)
        ErrorHints::NotFound("There is no table " + std::string(name) + ".");
    return text;
}

std::optional<std::string> ResourceManager::LoadConfigBytes(std::string_view name) {
    return GetConfigFileLoader().LoadBytesFromConfigFile(name, TableEnding);
}

std::optional<std::string> ResourceManager::LoadMultiVersionConfigBytes(std::string_view name) { return LoadConfigBytes(name); }

std::optional<std::string> ResourceManager::LoadMultiVersionConfig(std::string_view name) {
    // Takes the bytes as they are, so a missing table is reported by the error below and not by
    // the hint of LoadConfig.
    auto text = LoadConfigBytes(name);
    if (!text)
        Log::Error("LoadMultiVersionConfigBytes找不到配置：" + std::string(name));
    return text;
}

std::optional<std::string> ResourceManager::LoadMultiLngConfig(std::string_view name) {
    // Logged at each call, whether or not the table exists.
    Log::Warning("LoadMultiLngConfig:" + std::string(name));
    return LoadConfig(name);
}

std::optional<std::string> ResourceManager::LoadMultiLngConfigBytes(std::string_view name) {
    Log::Warning("LoadMultiLngConfigBytes:" + std::string(name));
    return LoadConfigBytes(name);
}

std::string ResourceManager::LoadFile(std::string_view name, std::string_view extension) {
    auto bytes = GetConfigFileLoader().LoadConfigFile(name, extension);
    if (!bytes)
        throw RangeError("There is no file " + std::string(name) + std::string(extension) + ".");
    // Moves the content out of the optional, which spares a copy of the whole file.
    return std::move(*bytes);
}

std::string ResourceManager::GetConfigFileMD5(std::string_view name) {
    // The digest is that of the text as LoadConfig returns it. For a missing table, LoadConfig
    // leaves its hint before this function throws.
    const auto text = LoadConfig(name);
    if (!text)
        throw RangeError("There is no table " + std::string(name) + ".");
    return MD5Job::Md5Sum(*text);
}

std::string ResourceManager::GetConfigVariantName() { return Packs().ConfigVariantName(); }
std::optional<std::string> ResourceManager::LoadLuaFile(std::string_view name) { return Packs().LoadLua(name); }

// Asks for the module at each call instead of keeping a reference, since
// AssetBundleModule::Initialize may destroy the old one and make another. Code that may run after
// the module's end has to check GetInst first, as EndUse does.
AssetBundleModule& ResourceManager::Packs() { return *AssetBundleModule::GetInst(); }

Sprite* ResourceManager::LoadSpriteFromResources(std::string_view path, std::string_view spriteName) {
    // The class passed to LoadAll limits the result to sprites, which the static_cast below relies
    // on. If several have the same name, the first one is returned.
    for (Object* const sprite : Resources::LoadAll(path, &Class<Sprite>::Info()))
        if (sprite->Name() == spriteName)
            return static_cast<Sprite*>(sprite);
    return nullptr;
}

std::string ResourceManager::GetResourceSaveVersion() {
    // An empty member means that no version was found yet, so a missing or blank text is looked up
    // again at each call. Once found, the version is kept until the program ends, even across a
    // Reset.
    if (m_sResourceSaveVersion.empty())
        if (const auto* const text = LoadFromLocalRes<TextAsset>("BundleVer"))
            m_sResourceSaveVersion = Trim(text->Text());
    return m_sResourceSaveVersion;
}

std::string ResourceManager::GetResourceSaveLastVersion() {
    const std::vector<std::string> parts = Split(GetResourceSaveVersion(), '.');
    return parts.size() >= 4 ? parts[3] : "0";
}

// Called while s_Class is being described, to add the functions of this part to those that scripts
// can call. Loaders that give bytes are wrapped in BytesForScripts, because in C++ they return a
// std::string just like the loaders of text.
void ResourceManager::DescribeFiles(Builder<ResourceManager>& c) {
    c.Function("LoadMultiVersionConfig", &ResourceManager::LoadMultiVersionConfig);
    c.Function("LoadMultiVersionConfigBytes", BytesForScripts<&ResourceManager::LoadMultiVersionConfigBytes>);
    c.Function("LoadMultiLngConfig", &ResourceManager::LoadMultiLngConfig);
    c.Function("LoadMultiLngConfigBytes", BytesForScripts<&ResourceManager::LoadMultiLngConfigBytes>);
    c.Function("LoadConfig", &ResourceManager::LoadConfig);
    c.Function("LoadConfigBytes", BytesForScripts<&ResourceManager::LoadConfigBytes>);
    c.Function("LoadLuaFile", BytesForScripts<&ResourceManager::LoadLuaFile>);
    c.Function("LoadFile", &ResourceManager::LoadFile, Defaults(TableEnding));
    c.Function("GetConfigFileMD5", &ResourceManager::GetConfigFileMD5);
    c.Function("GetConfigVariantName", &ResourceManager::GetConfigVariantName);
    c.Function("GetResourceSaveVersion", &ResourceManager::GetResourceSaveVersion);
    c.Function("GetResourceSaveLastVersion", &ResourceManager::GetResourceSaveLastVersion);
    c.Function("LoadSpriteFromResources", &ResourceManager::LoadSpriteFromResources);
}
