#include "client/assets/ResourceManager.h"

#include "client/actors/ActorSpawner.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/pools/PoolModule.h"
#include "client/framework/DebugLog.h"
#include "client/framework/MyComponentCtrl.h"
#include "engine/base/Errors.h"
#include "engine/frame/Clock.h"
#include "engine/log/FirstError.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"

namespace {

// LoadPrefabAsync doesn't count how often a panel was loaded: panels are loaded and released all the time.
bool IsPanel(std::string_view name) { return name.find("_Panel") != name.npos; }

}  // namespace

ResourceManager* ResourceManager::GetInst(SceneObject* host) {
    if (!s_Instance)
        s_Instance = SceneObject::FindComponent<ResourceManager>();  // AppFacade may have made it
    if (!s_Instance)
        s_Instance = MyComponentCtrl::Attach<ResourceManager>("_ResourceManager", false, host, true, true);
    return s_Instance.Get();
}

void ResourceManager::Reset() {
    m_kCallBackDict.clear();
    m_kPreloadDict.clear();
    m_iCallBackIndex = 0;
    ++s_Generation;
}

// --- Requests ---

int ResourceManager::RegisterCallBack(AnyLoaded callback) {
    m_kCallBackDict.insert_or_assign(++m_iCallBackIndex, std::move(callback));
    return m_iCallBackIndex;
}

// Returns the function that is called when a template is loaded. It runs the callback that was registered with this id. If that
// callback was cancelled, or if there was a Reset since, after which the ids begin anew, it only releases the template's pack.
ResourceManager::AnyLoaded ResourceManager::DispatchTo(int id, const std::string& name) {
    return {nullptr, [id, name, generation = s_Generation](SceneObject* result) {
                const auto request = generation == s_Generation ? m_kCallBackDict.find(id) : m_kCallBackDict.end();
                if (request == m_kCallBackDict.end())
                    return Packs().ReleaseNamed(name, "");
                const AnyLoaded callback = std::move(request->second);
                m_kCallBackDict.erase(request);
                const bool isReleased = !KeepsHold(name);
                FirstError error;
                if (callback)
                    error.Hold([&] { callback(result); });
                if (isReleased)
                    Packs().ReleaseNamed(name, "");
                error.LetOut();
            }};
}

// Each finished load holds a reference to its pack, which is counted here. Returns false when ReleaseResource was
// called while the template was loading: then the caller has to release the pack. Always true for panels that LoadPrefabAsync
// has loaded, since their loads aren't counted.
bool ResourceManager::KeepsHold(const std::string& name) {
    const auto record = m_kPreloadDict.find(name);
    if (record == m_kPreloadDict.end())
        return IsPanel(name);
    const bool isNeeded = record->second.holds < record->second.count;
    record->second.holds += isNeeded;
    return isNeeded;
}

void ResourceManager::CountUse(const std::string& name, bool isPool, bool cache) {
    const auto [record, isNew] = m_kPreloadDict.try_emplace(name);
    PreloadRecord& use = record->second;
    ++use.count;
    use.time = Clock::RealTime();
    use.isPool |= isPool;
    if (isNew)
        use.cache = cache;
}

int ResourceManager::LoadPrefabAsync(const std::string& name, const Loaded& callback) {
    AssetBundleModule& packs = Packs();
    if (!IsPanel(name))
        CountUse(name, false, false);
    const int id = RegisterCallBack({nullptr, [callback](SceneObject* original) { callback(original); }});
    packs.LoadPrefabAsync(name, DispatchTo(id, name), "");
    return id;
}

int ResourceManager::LoadPrefabAsyncAndCreatePool(const std::string& name, const PoolLoaded& callback, PoolRootType rootType, bool cache) {
    AssetBundleModule& packs = Packs();
    CountUse(name, true, cache);
    const int id = RegisterCallBack({nullptr, [=](SceneObject* original) {
                                         FirstError error;
                                         error.Hold([&] { callback(Packs().PreloadPrefabSync(name, rootType, original)); });
                                         if (!m_kPreloadDict.contains(name))  // released while it was loading
                                             PoolModule::Instance().Clear(true, name);
                                         error.LetOut();
                                     }});
    packs.LoadPrefabAsync(name, DispatchTo(id, name), "");
    return id;
}

void ResourceManager::PreloadPrefabListAsync(const ScriptTable& rootTypesByName, const PoolLoaded& callback) {
    FirstError error;
    for (const auto& entry : rootTypesByName.Entries())
        error.Hold([&] {
            LoadPrefabAsyncAndCreatePool(ToText(entry.first), callback, static_cast<PoolRootType>(ToInt32(entry.second)), true);
        });
    error.LetOut();
}

SceneObject* ResourceManager::InstantiateObject(const Object* original, std::string name, Transform* parent) {
    if (!original)
        return nullptr;
    const auto* const object = dynamic_cast<const SceneObject*>(original);
    if (!object)
        throw TypeError(original->Name() + " is no template of a scene object.");
    SceneObject* const copy = SceneObject::Copy(object);
    copy->SetName(std::move(name));
    Transform& place = copy->GetTransform();
    if (parent)
        place.SetParent(parent);
    place.SetLocalScale({1, 1, 1});
    place.SetLocalPosition({});
    place.SetLocalRotation(Quaternion::Identity);
    return copy;
}

SceneObject* ResourceManager::LoadPrefabSync(std::string_view name) { return Packs().LoadPrefabSync(name, ""); }

void ResourceManager::ReleaseResource(const std::string& name) {
    AssetBundleModule& packs = Packs();
    const auto record = m_kPreloadDict.find(name);
    if (record == m_kPreloadDict.end()) {
        if (IsPanel(name))
            return packs.ReleaseResource(name, "", true);
        Log::Error("[ReleaseResource]not preload this assetbundle:" + name);
        return DebugLog::LogScriptStack(Log::Level::Warning);
    }
    PreloadRecord& use = record->second;
    const bool isHeld = use.holds > --use.count;  // else its load hasn't arrived yet, or was cancelled
    use.holds -= isHeld;
    if (use.count <= 0) {
        const bool isPool = use.isPool;
        m_kPreloadDict.erase(record);
        if (isPool)
            PoolModule::Instance().Clear(true, name);
    }
    if (isHeld)
        packs.ReleaseNamed(name, "");
}

// At the end of the program, the AssetBundleModule may be destroyed already.
void ResourceManager::EndUse(const std::string& name, int generation, int callbackId) {
    if (generation != s_Generation || !AssetBundleModule::GetInst())
        return;
    CloseCallBack(callbackId);
    ReleaseResource(name);
}

void ResourceManager::ClearPoolByList(const ScriptTable& names) {
    // A battle may have destroyed a pool already, but the pack of its template is still held.
    const auto isPool = [](const std::string& name) {
        const auto record = m_kPreloadDict.find(name);
        return PoolModule::Instance().CheckPoolExist(name) || (record != m_kPreloadDict.end() && record->second.isPool);
    };
    std::vector<std::string> pools;
    for (const auto& [name, value] : names.Entries())
        if (isPool(ToText(name)))
            pools.push_back(ToText(name));
    for (const std::string& name : pools)
        ReleaseResource(name);
}

void ResourceManager::Print() {
    for (const auto& [name, record] : m_kPreloadDict)
        Log::Info("[m_kPreloadDict]" + name);
}

bool ResourceManager::CheckAndListenLoadFinish(const Callback<void()>& listener) { return Packs().CheckAndListenLoadFinish(listener); }

const Class<ResourceManager> ResourceManager::s_Class("VantorFramework.ResourceManager", [](Builder<ResourceManager>& c) {
    c.Base<Manager>();
    c.Function("CloseCallBack", &ResourceManager::CloseCallBack);
    c.Function("LoadPrefabAsync", &ResourceManager::LoadPrefabAsync, Defaults(nullptr));
    c.Function("LoadPrefabSync", &ResourceManager::LoadPrefabSync);
    // Loads a template, and passes the pool for its copies to the callback. Each call needs a ReleaseResource in the end.
    c.Function(
        "LoadPrefabAsyncAndCreatePool",
        [](const std::string& name, const PoolLoaded& callback) { return LoadPrefabAsyncAndCreatePool(name, callback); },
        Defaults(nullptr));
    c.Function("LoadPrefabSyncAndCreateActorCtrl", &ActorSpawner::LoadPrefabSyncAndCreateActorCtrl, Defaults(100));
    c.Function("LoadPrefabAsyncAndCreateActorCtrl", &ActorSpawner::LoadPrefabAsyncAndCreateActorCtrl);
    // Makes a pool for each template. The table has the templates' names as keys, and a PoolRootType for each. The callback is called
    // once for each pool. ClearPoolByList with the same table removes the pools.
    c.Function("PreloadPrefabListAsync", &ResourceManager::PreloadPrefabListAsync);
    c.Function("ClearPoolByList", &ResourceManager::ClearPoolByList);
    c.Function("Print", &ResourceManager::Print);
    c.Function("ReleaseResource", &ResourceManager::ReleaseResource);
    c.Function("PreloadLog", &ResourceManager::PreloadLog);
    c.Function("LoadPrefabFromResource", &ResourceManager::LoadPrefabFromResource);
    c.Function("CheckAndListenLoadFinish", &ResourceManager::CheckAndListenLoadFinish);
    DescribeFiles(c);
});
const Class<PoolRootType> s_PoolRootTypeClass("PoolRootType");
