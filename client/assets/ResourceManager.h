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

// Templates, pools, tables, scripts and pictures by name, for scripts and native code: out of the packs, or of what is built
// into the program. A load has a number, by which its callback can be called off.
class ResourceManager final : public Manager {
public:
    static ResourceManager* GetInst(SceneObject* host = nullptr);

    // --- Start ---

    // All packs are there that the game needs from the beginning: BundleLoadManager::LoadResource.
    bool ResourceLoadOk() const { return m_ResourceLoadOk; }
    void SetResourceLoadOk(bool is) { m_ResourceLoadOk = is; }
    static void Reset();
    // Another one after each reset: what was loaded before isn't to be released any more.
    static int Generation() { return s_Generation; }

    // --- Templates. What was loaded has to be released as often. ---

    using Loaded = Callback<void(Object*)>;
    using PoolLoaded = Callback<void(std::shared_ptr<GameObjectPool>)>;

    // A copy at the parent's origin, in its own size. None without a template.
    static SceneObject* InstantiateObject(const Object* original, std::string name, Transform* parent);
    static SceneObject* LoadPrefabSync(std::string_view name);  // out of a loaded pack
    static int LoadPrefabAsync(const std::string& name, const Loaded& callback);
    static int LoadPrefabAsyncAndCreatePool(const std::string& name, const PoolLoaded& callback,
                                            PoolRootType rootType = PoolRootType::OTHER, bool cache = false);
    void PreloadPrefabListAsync(const ScriptTable& rootTypesByName, const PoolLoaded& callback);
    // The callback with this number won't be called any more. The load is to be released like all others.
    static void CloseCallBack(int id) { m_kCallBackDict.erase(id); }
    static void ReleaseResource(const std::string& name);
    // Both, for who may be there longer than the game in whose generation he asked: then there is nothing left to release.
    static void EndUse(const std::string& name, int generation, int callbackId = 0);
    void ClearPoolByList(const ScriptTable& names);
    void Print();
    static void PreloadLog() {}
    static bool CheckAndListenLoadFinish(const Callback<void()>& listener);

    // --- Tables and scripts out of the packs; nothing when there is no such file ---

    static const ConfigFileLoader& GetConfigFileLoader();
    static std::optional<std::string> LoadConfig(std::string_view name);
    static std::optional<std::string> LoadConfigBytes(std::string_view name);
    static std::optional<std::string> LoadMultiVersionConfig(std::string_view name);
    static std::optional<std::string> LoadMultiVersionConfigBytes(std::string_view name);
    static std::optional<std::string> LoadMultiLngConfig(std::string_view name);
    static std::optional<std::string> LoadMultiLngConfigBytes(std::string_view name);
    static std::string LoadFile(std::string_view name, std::string_view extension);  // throws when there is none
    static std::string GetConfigFileMD5(std::string_view name);
    static std::string GetConfigVariantName();
    static std::optional<std::string> LoadLuaFile(std::string_view name);

    // --- What is built into the program ---

    template <class T> static T* LoadFromLocalRes(std::string_view path) { return Resources::Load<T>(path); }
    template <class T> static T* LoadAllFromLocalRes(std::string_view path, int index) {
        const auto all = Resources::LoadAll(path, &Class<T>::Info());
        return index >= 0 && static_cast<std::size_t>(index) < all.size() ? static_cast<T*>(all[index]) : nullptr;
    }
    static SceneObject* LoadPrefabFromResource(std::string_view path) { return LoadFromLocalRes<SceneObject>(path); }
    static Sprite* LoadSpriteFromResources(std::string_view path, std::string_view spriteName);
    static std::string GetResourceSaveVersion();
    static std::string GetResourceSaveLastVersion();
    static void SaveBundleVersionAndSaveToFile(std::string_view) {}

private:
    static const Class<ResourceManager> s_Class;

    // How often a template was asked for, and how.
    struct PreloadRecord {
        int count = 0;
        int holds = 0;  // on its pack: of those that have arrived, were not called off and are not released yet
        float time = 0;
        bool cache = false;
        bool isPool = false;
    };
    using AnyLoaded = Callback<void(SceneObject*)>;

    static int RegisterCallBack(AnyLoaded callback);
    static AnyLoaded DispatchTo(int id, const std::string& name);
    static void CountUse(const std::string& name, bool isPool, bool cache);
    static bool KeepsHold(const std::string& name);
    static AssetBundleModule& Packs();  // throws MissingReference before there are any
    static void DescribeFiles(Builder<ResourceManager>& c);

    static inline OrderedMap<std::string, PreloadRecord> m_kPreloadDict;
    static inline OrderedMap<int, AnyLoaded> m_kCallBackDict;
    static inline int m_iCallBackIndex = 0;
    static inline int s_Generation = 0;  // of requests, from one reset to the next
    static inline Ref<ResourceManager> s_Instance;
    static inline std::string m_sResourceSaveVersion;

    bool m_ResourceLoadOk = false;
};
