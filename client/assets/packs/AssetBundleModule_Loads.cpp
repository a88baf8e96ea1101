// Loads templates, scenes, pictures, sounds, scripts and tables by the names that the game uses.
#include "client/assets/packs/AssetBundleModule.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/UIConfig.h"
#include "client/assets/pools/PoolCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/AppConst.h"
#include "client/framework/DebugLog.h"
#include "client/framework/values/StringJoiner.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/TextAsset.h"

namespace {

constexpr bool Is64 = sizeof(void*) == 8;  // 64-bit programs have packs of scripts of their own, with "_64" in the name

// Scenes, pictures, music and sounds all get their pack's name here. The small letters matter to
// callers: two spellings of a name lead to the same pack.
std::string PackNameOf(std::string_view name) { return AssetBundleModule::GetABFileName("", ToLower(name), AppConst::ExtName); }

// Wraps a callback for one class of assets. It gets null for an asset of another class.
template <class T> AssetLoadCallBack As(const Callback<void(T*)>& callback) {
    // The lambda holds its own copy of the callback, because the load may finish after the
    // caller's reference is gone. A null asset passes through dynamic_cast as null, so the
    // callback has one case to check for both a missing asset and a wrong class.
    return {nullptr, [callback](Object* asset) {
                if (callback)
                    callback(dynamic_cast<T*>(asset));
            }};
}

}  // namespace

// --- Templates ---

const std::string* AssetBundleModule::FindTemplateBundle(std::string_view templateName) const {
    const std::string name = ToLower(templateName);
    // Only the name that is asked for is lowered, so the keys of the table must be in small
    // letters already. The returned pointer leads into templateBundles and must not be kept past
    // LoadTemplateBundles, which replaces the map.
    const auto found = templateBundles.find(name);
    if (found != templateBundles.end())
        return &found->second;
    Log::Error("[LoadPrefabAsync]no this prefab:" + name);
    return nullptr;
}

// Unlike FindTemplateBundle, this logs nothing, so it suits names that may well not be templates.
bool AssetBundleModule::HasTemplate(std::string_view name) const { return templateBundles.contains(ToLower(name)); }

SceneObject* AssetBundleModule::LoadPrefabSync(std::string_view templateName, std::string_view referrer) {
    const std::string* const pack = FindTemplateBundle(templateName);
    return pack ? LoadBundleAssetSync<SceneObject>(*pack, ToLower(templateName), referrer) : nullptr;
}

// For an unknown template the callback is never called; there is only the log. A caller that waits
// for the callback can ask HasTemplate first.
void AssetBundleModule::LoadPrefabAsync(std::string_view templateName, const Callback<void(SceneObject*)>& callback,
                                        std::string_view referrer) {
    if (const std::string* const pack = FindTemplateBundle(templateName))
        LoadBundleAsset(
            *pack, ToLower(templateName), LoadedABType::UNLOAD_BY_DEPENDENCES, As(callback), referrer, &Class<SceneObject>::Info(), true);
    else
        DebugLog::LogScriptStack(Log::Level::Warning);
}

// An unknown template ends the call with nothing released. An empty referrer stands for
// RootReference, so a load that named no referrer is released by naming none here either.
void AssetBundleModule::ReleaseResource(std::string_view name, std::string_view referrer, bool isTemplate) {
    std::string packName;
    if (!isTemplate)
        packName = GetABFileName("", name, AppConst::ExtName);
    else if (const std::string* const pack = FindTemplateBundle(name))
        packName = *pack;
    else
        return;
    // The pack was loaded under the name of its variant.
    if (const auto pack = GetLoadedAssetBundle(RemapVariantName(packName)))
        pack->RemoveDependenciesBy(referrer.empty() ? RootReference : referrer);
}

// Asking HasTemplate first keeps the name of a pack from reaching FindTemplateBundle, which would
// log it as a missing template.
void AssetBundleModule::ReleaseNamed(std::string_view name, std::string_view referrer) {
    ReleaseResource(name, referrer, HasTemplate(name));
}

std::shared_ptr<GameObjectPool> AssetBundleModule::PreloadPrefabSync(const std::string& templateName, PoolRootType rootType, SceneObject*) {
    const auto prepare = [](SceneObject* copy) {
        for (Component* const control : copy->GetComponents(Class<PoolCtrl>::Info()))
            static_cast<PoolCtrl*>(control)->PreloadSync();
    };
    const auto pool = PoolModule::Instance().CreatePool(templateName, nullptr, 1, false, PoolRoots::GetPoolRoot(rootType), prepare);
    if (pool)
        pool->InitializeBy(prepare);  // the pool may have been made elsewhere, without `prepare`
    return pool;
}

// --- Scenes, pictures, sounds ---

void AssetBundleModule::LoadSceneAsync(std::string_view sceneName, const Callback<void()>& callback) {
    // Only the pack is wanted, hence the empty asset name and the null class. The callback isn't
    // told the result; whoever needs it can ask IsScenePackLoaded.
    LoadBundleAsset(PackNameOf(sceneName), "", LoadedABType::UNLOAD_BY_DEPENDENCES,
                    {nullptr,
                     [callback](Object*) {
                         if (callback)
                             callback();
                     }},
                    "", nullptr, true);
}

// No referrer is passed, so asking doesn't keep the pack open.
bool AssetBundleModule::IsScenePackLoaded(std::string_view sceneName) {
    return GetLoadedAssetBundle(RemapVariantName(PackNameOf(sceneName))) != nullptr;
}

bool AssetBundleModule::LoadSprite(UIConfigTypeEnum kind, int id, const Callback<void(Sprite*)>& callback, bool unloadObjects) {
    const auto row = UIConfig::GetUIConfig(kind, id);
    if (!row)
        return false;
    const std::string pack = PackNameOf(row->ABName()), asset = row->AssetName();
    if (pack.empty() || asset.empty()) {
        Log::Error(Format("NULL>>BundleName:{0},AssetName:{1},Type:{2},Id:{3}", pack, asset, kind, id));
        DebugLog::LogScriptStack(Log::Level::Warning);
    }
    // This isn't As() because a null result is also logged with the pack and the asset. An asset
    // of another class reaches the callback as null without that log.
    const auto loaded = [=](Object* result) {
        if (!result)
            Log::Error("[LoadSprite] sprite load error:" + pack + "," + asset);
        if (callback)
            callback(dynamic_cast<Sprite*>(result));
    };
    LoadBundleAsset(pack, asset, LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE, {nullptr, loaded}, "", &Class<Sprite>::Info(), unloadObjects);
    return true;
}

// Each piece of music is looked up in a pack of its own name. For "Title" the pack's name is built
// from "title", but the asset is still asked for as "Title".
void AssetBundleModule::LoadBGM(std::string_view musicName, const Callback<void(AudioClip*)>& callback) {
    LoadBundleAsset(PackNameOf(musicName), std::string(musicName), LoadedABType::UNLOAD_BY_DEPENDENCES, As(callback), "",
                    &Class<AudioClip>::Info(), true);
}

// All sounds share the pack "se", which must be loaded before the first call; until then the
// result is null.
AudioClip* AssetBundleModule::LoadSE(std::string_view soundName) { return LoadBundleAssetSync<AudioClip>(PackNameOf("se"), soundName, ""); }

// --- Scripts and tables. "Config/ui/Emoji" with ".json" is Emoji.json in the pack "lua_config_ui". ---

TextAsset* AssetBundleModule::LoadTextAsset(std::string_view path, std::string_view extension, std::string_view suffix) {
    std::string folder = "Lua";
    // For "Config/ui/Emoji" the last slash is at 9: the folder becomes "Lua_Config_ui" and the
    // path "Emoji". Without a slash the pack is plain "Lua". A slash at 0 has no folder before it,
    // so it isn't split off.
    if (const std::size_t slash = path.rfind('/'); slash != path.npos && slash > 0) {
        folder += "_" + Replace(path.substr(0, slash), "/", "_");
        path.remove_prefix(slash + 1);
    }
    // "Emoji" and "Emoji.json" both give "Emoji.json".
    const std::string file = std::string(path) + (path.ends_with(extension) ? "" : std::string(extension));
    std::string pack = GetABFileName("", folder, AppConst::ExtName);
    // The suffix goes before the extension, so "_64" ends the pack's base name. This relies on
    // GetABFileName having put the extension in: otherwise rfind gives npos and insert throws.
    pack.insert(pack.rfind(AppConst::ExtName), suffix);
    return LoadBundleAssetSync<TextAsset>(pack, file, "");
}

// The result holds its own string, so it doesn't depend on the pack staying open. An empty script
// gives an empty string, and only a missing one gives nullopt.
std::optional<std::string> AssetBundleModule::LoadLua(std::string_view path) {
    const TextAsset* const file = LoadTextAsset(path, ".lua", Is64 ? "_64" : "");
    return file ? std::optional(file->Bytes()) : std::nullopt;
}

std::optional<std::string> AssetBundleModule::LoadConfig(std::string_view name, std::string_view extension) {
    return LoadConfigBytes(name, extension);
}

std::optional<std::string> AssetBundleModule::LoadConfigBytes(std::string_view name, std::string_view extension) {
    const TextAsset* const file = LoadTextAsset(ConfigPath(name), extension);
    return file ? std::optional(file->Bytes()) : std::nullopt;
}

// Differs from LoadConfigBytes only in taking Text() instead of Bytes().
std::optional<std::string> AssetBundleModule::LoadConfigString(std::string_view name, std::string_view extension) {
    const TextAsset* const file = LoadTextAsset(ConfigPath(name), extension);
    return file ? std::optional(file->Text()) : std::nullopt;
}

// "ui/Emoji" becomes "Config/ui/Emoji", which LoadTextAsset then splits into pack and file. A name
// with a leading slash is passed on unchanged.
std::string AssetBundleModule::ConfigPath(std::string_view name) {
    return name.starts_with('/') ? std::string(name) : Files::Join("Config", name);
}

void AssetBundleModule::LoadTemplateBundles() {
    using Names = OrderedMap<std::string, std::string>;
    const auto text = ResourceManager::LoadConfig("client/PrefabDict");
    // The old table is replaced whole. If the text is missing or can't be parsed, the new one is
    // empty, and every template counts as unknown.
    templateBundles = text ? JsonManager::Deserialize<Names>(*text).value_or(Names()) : Names();
}
