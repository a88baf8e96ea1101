/*
 * Opens the packs that the manifest names, one after another, loads what they hold and logs each
 * step, so that broken content shows up in the log. OnStarted gathers the scene names first and
 * then walks through the manifest; Try handles one pack together with its dependencies, and Open
 * records what was opened in loadedPacks. That table is static, so it is shared by all instances
 * and outlives a single run. It decides whether a pack still has to be opened, and the loading
 * methods look their packs up in it.
 */
#include "client/assets/packs/TestLoadAllAssetBundle.h"

#include "client/config/json/JsonManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackManifest.h"

#include <algorithm>
#include <optional>

namespace {

constexpr std::string_view ManifestPack = "Android";

// "ui/main.vantor3d.en" is main.vantor3d in the variant en.
std::string BaseNameOf(std::string_view packName) {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name is taken as the file
    // name.
    const std::string_view file = packName.substr(packName.rfind('/') + 1);
    // Cuts at the last dot only: "scenes/meadow.vantor3d" gives "meadow", while a name with a
    // variant keeps ".vantor3d".
    return std::string(file.substr(0, file.rfind('.')));
}

// The variant is the third part between dots: "ui/main.vantor3d.en" has the parts "ui/main",
// "vantor3d" and "en". With fewer than three parts there is none. A dot in a folder's name would
// shift the parts.
std::optional<std::string> VariantOf(std::string_view packName) {
    const std::vector<std::string> parts = Split(packName, '.');
    return parts.size() >= 3 ? std::optional(parts[2]) : std::nullopt;
}

}  // namespace

// The order matters: the check looks scenes up in sceneNames and builds the path of each pack from
// assetBundlePath, so both must be set before it runs.
void TestLoadAllAssetBundle::OnStarted() {
    LoadSceneConfig();
    assetBundlePath = Format("{0}/Android/", GetAssetsBundlePath());
    CheckLoadAllABIsNormal();
}

// Starts from extraSceneNames and appends the names of the JSON table. The assignment replaces the
// old list, so a second call doesn't pile up names. Without a path, or when the file gives no
// object with "scene_name", the extra names are all there is.
void TestLoadAllAssetBundle::LoadSceneConfig() {
    sceneNames = extraSceneNames;
    if (scene_config.empty())
        return;
    // The path comes from a pack, which may be hostile: it must not lead out of the folder.
    constexpr std::string_view Project = "Assets/";
    // The data folder is itself the "Assets" folder, so that prefix must go:
    // "Assets/VantorFramework/x.json" is looked up as "VantorFramework/x.json" below it.
    const std::string_view name = scene_config.starts_with(Project) ? std::string_view(scene_config).substr(Project.size()) : scene_config;
    const auto table = JsonManager::DeserializeFile<Json>(Files::Below(Folders::Data(), name));
    if (const Json* const names = table && table->IsObject() ? table->Find("scene_name") : nullptr)
        for (const Json& name : names->Elements())
            sceneNames.push_back(name.TextForm());
}

std::string TestLoadAllAssetBundle::GetAssetsBundlePath() { return Replace(Folders::Data(), "Assets", "AssetBundles") + "/"; }

// Pack names may differ from scene names in case: "meadow" finds "Meadow" and returns the table's
// spelling, which LoadSceneOf then passes on. Of several matches the first wins. An empty pack
// name gives an empty result even if the list has an empty entry.
std::string TestLoadAllAssetBundle::GetSceneName(std::string_view packBaseName) const {
    const auto found = std::ranges::find_if(sceneNames, [&](const auto& name) { return EqualsIgnoringCase(name, packBaseName); });
    return packBaseName.empty() || found == sceneNames.end() ? "" : *found;
}

// Closes what is open, reads the manifest and tries its packs in the manifest's order. An
// exception is logged and then passed on to the caller, and the remaining packs aren't tried. A
// pack that merely fails to open doesn't throw: Open logs it and the loop goes on.
void TestLoadAllAssetBundle::CheckLoadAllABIsNormal() {
    Pack::UnloadAll(true);
    Pack::UnloadUnused();
    Pack* const pack = Pack::Open(assetBundlePath + std::string(ManifestPack));
    try {
        // Null in two cases that end in the same error: the manifest's pack didn't open, or it has
        // no such asset.
        const auto* const manifest = pack ? pack->Load<PackManifest>("AssetBundleManifest") : nullptr;
        if (!manifest)
            throw RangeError("There is no manifest of packs in " + assetBundlePath + ".");
        // Entries of an earlier run refer to packs that UnloadAll has closed. If they stayed, Open
        // would take those packs for open and skip them.
        loadedPacks.clear();
        for (const std::string& packName : manifest->AllPacks())
            Try(packName, *manifest);
    } catch (const std::exception& error) {
        Log::Error(error.what());
        throw;
    }
}

// Opens the pack and all packs that it needs before it loads any of their assets, since these refer to each other.
void TestLoadAllAssetBundle::Try(const std::string& packName, const PackManifest& manifest) {
    std::vector<std::string> opened;
    for (const std::string& needed : manifest.AllDependencies(packName)) {
        // Only a note in the log: the dependency is opened all the same. The comparison ignores
        // case, so "CN" passes silently, and a name without a variant does too.
        if (const auto variant = VariantOf(needed); variant && !variant->empty() && ToLower(*variant) != "cn")
            Log::Info(Format("【资源包{0}】引用了非CN的变体资源{1}", packName, needed));
        // Remembers only packs that are new in this call, so a dependency that several packs share
        // has its assets loaded once.
        if (Open(needed))
            opened.push_back(needed);
    }
    // False also when the pack was opened before as a dependency of another. Its assets were
    // loaded then, so the method ends after the new dependencies.
    const bool isNew = Open(packName);
    for (const std::string& needed : opened)
        LoadObjectsOf(needed);
    if (!isNew)
        return;
    // Open has just returned true, so it has put the entry there that at() needs.
    if (loadedPacks.at(packName)->HoldsScenes())
        LoadSceneOf(packName);
    else
        LoadObjectsOf(packName);
    Log::Info("已经加载出来资源：" + packName);
}

// Puts the pack into loadedPacks if it opens. A failure is logged but not recorded, so the next
// pack that needs this one tries again.
bool TestLoadAllAssetBundle::Open(const std::string& packName) {
    if (loadedPacks.contains(packName))
        return false;
    // Must come before Pack::Open, so that two variants with equal asset names aren't open
    // together.
    ReplaceOtherVariant(packName);
    Pack* const pack = Pack::Open(assetBundlePath + packName);
    if (pack)
        loadedPacks.insert_or_assign(packName, pack);
    else
        Log::Error(Format("【加载AssetBundle】{0}加载失败", packName));
    return pack;
}

// Closes another variant of the pack if one is open, since variants have assets with the same names.
void TestLoadAllAssetBundle::ReplaceOtherVariant(const std::string& packName) {
    if (!VariantOf(packName))
        return;
    const std::string base = BaseNameOf(packName);
    // Open has already returned for names in the table, so the match can't be the pack itself. For
    // "ui/main.vantor3d.en" the base is "main.vantor3d", which is found in "ui/main.vantor3d.cn".
    const auto other = std::ranges::find_if(loadedPacks, [&](const auto& loaded) { return loaded.first.find(base) != base.npos; });
    if (other == loadedPacks.end())
        return;
    // Copied because erase destroys the key that other->first refers to, and the log line below
    // still needs it.
    const std::string otherName = other->first;
    if (other->second)
        other->second->Unload(false);
    loadedPacks.erase(other);
    Log::Info("移除相同的变体资源：" + packName + "另一个变体资源：" + otherName);
}

// The scene's name is derived from the pack's file name and must be in sceneNames. If it isn't, an
// error is logged and nothing is loaded.
void TestLoadAllAssetBundle::LoadSceneOf(const std::string& packName) {
    const std::string baseName = BaseNameOf(packName), sceneName = GetSceneName(baseName);
    Log::Info("开始加载场景 1：" + sceneName);
    if (sceneName.empty())
        Log::Error("在场景配置SceneInfo.json中未找到场景:" + baseName);
    else
        Scenes::LoadAdditive(sceneName);
    Log::Info("开始加载场景 2：" + sceneName);
}

void TestLoadAllAssetBundle::LoadObjectsOf(const std::string& packName) {
    const auto pack = loadedPacks.find(packName);
    if (pack == loadedPacks.end())
        return;  // another variant has taken its place
    Log::Info(Format("开始加载资源{0}的所有资源", packName));
    for (const Object* const asset : pack->second->LoadAll()) {
        // Only scene objects can be placed in the scene. Other assets, such as pictures, are just
        // loaded and logged.
        if (dynamic_cast<const SceneObject*>(asset)) {
            Log::Warning("开始实例化资源：" + asset->Name());
            InstantiateUnderSelf(asset);
            Log::Warning(Format("实例化资源:{0}成功", asset->Name()));
        }
        Log::Warning("成功加载出的Object资源：" + asset->Name());
    }
    Log::Info(Format("成功加载出来{0}的所有资源：", packName));
}

// The copy becomes a child of this component's object, which keeps the copies together in the
// scene. Does nothing for other kinds of assets or when instantiateTemplates is off.
void TestLoadAllAssetBundle::InstantiateUnderSelf(const Object* original) {
    const auto* const object = dynamic_cast<const SceneObject*>(original);
    if (instantiateTemplates && object)
        SceneObject::Copy(object)->GetTransform().SetParent(&GetTransform());
}

// Registers the fields that are saved with the component. sceneNames isn't among them, since
// LoadSceneConfig builds it anew from the other two.
const Class<TestLoadAllAssetBundle> TestLoadAllAssetBundle::s_Class("TestLoadAllAssetBundle", [](Builder<TestLoadAllAssetBundle>& c) {
    c.Base<Behaviour>();
    c.Saved("scene_config", &TestLoadAllAssetBundle::scene_config);
    c.Saved("extraSceneNames", &TestLoadAllAssetBundle::extraSceneNames);
    c.Saved("instantiateTemplates", &TestLoadAllAssetBundle::instantiateTemplates);
});
