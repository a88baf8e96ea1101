#pragma once

#include "client/assets/pools/PoolRootType.h"
#include "client/framework/messages/Manager.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/script/Callback.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class AssetBundleModule;
class ConfigFileLoader;
class GameObjectPool;
class Sprite;

// Loads templates, pools, tables, scripts and pictures by name, from the packs or from what is built into the program. A
// function that loads one template and has a callback returns a number with which CloseCallBack cancels the callback. Scripts get the
// manager itself from LuaHelper.GetResManager.
class ResourceManager final : public Manager {
public:
    static ResourceManager* GetInst(SceneObject* host = nullptr);

    // --- Start ---

    // Whether all packs are loaded that the game needs from the beginning. BundleLoadManager::LoadResource sets it.
    bool ResourceLoadOk() const { return m_ResourceLoadOk; }
    void SetResourceLoadOk(bool is) { m_ResourceLoadOk = is; }
    static void Reset();
    // A number that changes with each Reset. What was loaded before a Reset must not be released after it.
    static int Generation() { return s_Generation; }

    // --- Templates. Each load with a callback needs a ReleaseResource in the end. ---

    using Loaded = Callback<void(Object*)>;
    using PoolLoaded = Callback<void(std::shared_ptr<GameObjectPool>)>;

    // Makes a copy of the template at the parent's origin, with scale 1. Null when `original` is null.
    static SceneObject* InstantiateObject(const Object* original, std::string name, Transform* parent);
    // Returns a template from a pack that is loaded already; it isn't to be released. If the pack isn't loaded, or there is
    // no such template, returns nothing and logs an error.
    static SceneObject* LoadPrefabSync(std::string_view name);
    // Loads a template, and passes it to the callback: SceneObject::Copy makes objects from it. If its pack can't be opened,
    // the callback gets nothing; if there is no such template, no callback comes. Each call needs a ReleaseResource in the end.
    static int LoadPrefabAsync(const std::string& name, const Loaded& callback);
    static int LoadPrefabAsyncAndCreatePool(const std::string& name, const PoolLoaded& callback,
                                            PoolRootType rootType = PoolRootType::OTHER, bool cache = false);
    void PreloadPrefabListAsync(const ScriptTable& rootTypesByName, const PoolLoaded& callback);
    // Cancels the callback of the load with this number. What it loads has to be released all the same, unless it is a panel.
    static void CloseCallBack(int id) { m_kCallBackDict.erase(id); }
    // Gives a template back: once for each time that it was loaded by this name.
    static void ReleaseResource(const std::string& name);
    // CloseCallBack and ReleaseResource, for a caller that may outlive the running game: does nothing if there was a Reset since
    // `generation`, the value of Generation when the caller began to load.
    static void EndUse(const std::string& name, int generation, int callbackId = 0);
    void ClearPoolByList(const ScriptTable& names);  // calls ReleaseResource for the keys of the table that name pools
    void Print();                                    // logs the names of the templates that are in use
    static void PreloadLog() {}                      // does nothing
    // Calls the function once nothing is being loaded any more, unless a later call replaces the function. Returns false, and
    // never calls it, if nothing is being loaded now.
    static bool CheckAndListenLoadFinish(const Callback<void()>& listener);

    // --- Tables and scripts out of the packs; nothing when there is no such file ---

    static const ConfigFileLoader& GetConfigFileLoader();
    static std::optional<std::string> LoadConfig(std::string_view name);       // the text of lua/Config/NAME.json, or nothing
    static std::optional<std::string> LoadConfigBytes(std::string_view name);  // the bytes of lua/Config/NAME.json, or nothing
    // Like LoadConfig, but only for UTF-8 without a byte-order mark. Logs an error when there is no such table.
    static std::optional<std::string> LoadMultiVersionConfig(std::string_view name);
    static std::optional<std::string> LoadMultiVersionConfigBytes(std::string_view name);  // like LoadConfigBytes
    static std::optional<std::string> LoadMultiLngConfig(std::string_view name);           // like LoadConfig; logs a warning
    static std::optional<std::string> LoadMultiLngConfigBytes(std::string_view name);      // like LoadConfigBytes; logs a warning
    // Returns the content of a file below lua/Config. Scripts may leave out the extension ".json". Throws when there is no such file.
    static std::string LoadFile(std::string_view name, std::string_view extension);
    static std::string GetConfigFileMD5(std::string_view name);  // throws when there is no such table
    static std::string GetConfigVariantName();                             // the "config_type" of debug.json
    static std::optional<std::string> LoadLuaFile(std::string_view name);  // the bytes of the script lua/NAME.lua, or nothing

    // --- What is built into the program ---

    template <class T> static T* LoadFromLocalRes(std::string_view path) { return Resources::Load<T>(path); }
    template <class T> static T* LoadAllFromLocalRes(std::string_view path, int index) {
        const auto all = Resources::LoadAll(path, &Class<T>::Info());
        return index >= 0 && static_cast<std::size_t>(index) < all.size() ? static_cast<T*>(all[index]) : nullptr;
    }
    // Returns a template that is built into the program.
    static SceneObject* LoadPrefabFromResource(std::string_view path) { return LoadFromLocalRes<SceneObject>(path); }
    // Returns the sprite with this name from a picture that is built into the program, or nothing.
    static Sprite* LoadSpriteFromResources(std::string_view path, std::string_view spriteName);
    static std::string GetResourceSaveVersion();      // the text BundleVer that is built into the program; empty when there is none
    static std::string GetResourceSaveLastVersion();  // the fourth number of GetResourceSaveVersion, or "0"
    static void SaveBundleVersionAndSaveToFile(std::string_view) {}

private:
    static const Class<ResourceManager> s_Class;

    // The loads of one template that weren't released yet, and what they were for.
    struct PreloadRecord {
        int count = 0;
        int holds = 0;  // references to its pack: one for each load that has arrived and was neither cancelled nor released
        float time = 0;
        bool cache = false;
        bool isPool = false;
    };
    using AnyLoaded = Callback<void(SceneObject*)>;

    static int RegisterCallBack(AnyLoaded callback);
    static AnyLoaded DispatchTo(int id, const std::string& name);
    static void CountUse(const std::string& name, bool isPool, bool cache);
    static bool KeepsHold(const std::string& name);
    static AssetBundleModule& Packs();  // throws MissingReference when there is no AssetBundleModule
    static void DescribeFiles(Builder<ResourceManager>& c);

    static inline OrderedMap<std::string, PreloadRecord> m_kPreloadDict;
    static inline OrderedMap<int, AnyLoaded> m_kCallBackDict;
    static inline int m_iCallBackIndex = 0;
    static inline int s_Generation = 0;  // the number of resets
    static inline Ref<ResourceManager> s_Instance;
    static inline std::string m_sResourceSaveVersion;

    bool m_ResourceLoadOk = false;
};
