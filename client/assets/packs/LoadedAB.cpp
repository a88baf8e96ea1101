#include "client/assets/packs/LoadedAB.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/AssetLoad.h"
#include "engine/base/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/pack/Pack.h"

#include <algorithm>

LoadedAB::LoadedAB(Pack* pack, std::vector<std::string> needs, std::string_view referrer, LoadedABType type)
    : name(pack->Name()), Type(type), m_Needs(std::move(needs)), m_AssetBundle(pack) {
    AddDependenciesBy(referrer, type);
    if (Type == LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE && referrer != AssetBundleModule::RootReference)
        AddDependenciesBy(AssetBundleModule::RootReference, type);
}

void LoadedAB::AddDependenciesBy(std::string_view referrer, LoadedABType request) {
    if (Type == LoadedABType::RESIDENT)
        return;
    if (request == LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE) {
        Type = request;
        m_LastFrameOfScene = Clock::FrameCount();
    }
    if (referrer.empty())
        return Log::Error("[AddDependenciesBy]_sDependenciesBy is empty:" + name);
    const bool isRoot = referrer == AssetBundleModule::RootReference;
    if (!isRoot || std::ranges::find(m_DependenciesByList, referrer) == m_DependenciesByList.end())
        m_DependenciesByList.emplace_back(referrer);
    if (isRoot && request != LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE)
        ++m_RootReferenceCount;
}

void LoadedAB::RemoveDependenciesBy(std::string_view referrer) {
    if (Type == LoadedABType::RESIDENT)
        return;
    if (referrer == AssetBundleModule::RootReference) {
        m_RootReferenceCount = std::max(m_RootReferenceCount - 1, 0);
        return DropRoot();
    }
    if (const auto found = std::ranges::find(m_DependenciesByList, referrer); found != m_DependenciesByList.end())
        m_DependenciesByList.erase(found);
    else
        Log::Error("[RemoveDependecciesBy]no this dependencies by, bundle:" + name + ", dependencies by:" + std::string(referrer));
    if (IsNoDependenciesBy())
        Release();
}

void LoadedAB::RemoveRootReference() {
    if (Type != LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE)
        Log::Error("[RemoveRootReference]this LoadedAB is not RELEASE_ROOT_ON_CHANGE_SCENE type,name:" + name);
    Type = LoadedABType::UNLOAD_BY_DEPENDENCES;
    UnloadMode = false;  // its pictures may still be in use; the change of scenes destroys unused ones later
    DropRoot();
}

// Removes RootReference from the referrers, unless the scene or a counted request still needs the pack.
void LoadedAB::DropRoot() {
    if (m_RootReferenceCount > 0 || Type == LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE)
        return;
    std::erase(m_DependenciesByList, AssetBundleModule::RootReference);
    if (IsNoDependenciesBy())
        Release();
}

// Whether nobody refers to the pack any more. Packs that need each other count as one: their references to each other don't matter.
bool LoadedAB::IsNoDependenciesBy() const {
    if (m_DependenciesByList.empty() || m_Needs.empty())
        return m_DependenciesByList.empty();
    const auto find = [](const std::vector<const LoadedAB*>& packs, std::string_view packName) {
        const auto found = std::ranges::find(packs, packName, &LoadedAB::name);
        return found == packs.end() ? nullptr : *found;
    };
    std::vector<const LoadedAB*> needed{this}, circle{this};
    for (std::size_t i = 0; i < needed.size(); ++i)
        for (const std::string& other : needed[i]->m_Needs)
            if (const auto pack = AssetBundleModule::GetInst()->GetLoadedAssetBundle(other); pack && !find(needed, other))
                needed.push_back(pack.get());
    for (std::size_t i = 0; i < circle.size(); ++i)
        for (const std::string& referrer : circle[i]->m_DependenciesByList) {
            const LoadedAB* const pack = find(needed, referrer);
            if (!pack)
                return false;
            if (!find(circle, referrer))
                circle.push_back(pack);
        }
    return true;
}

void LoadedAB::Release() {
    AssetBundleModule& packs = *AssetBundleModule::GetInst();
    const auto self = shared_from_this();  // removing the pack may destroy this object
    if (m_AssetBundle && m_AssetBundle->HoldsScenes()) {
        packs.RemoveAssetBundle(name);
    } else if (AssetBundleModule::ReleaseMode() == AssetBundleReleaseMode::DELAY || !AssetBundleModule::IsGCInThisLoading) {
        DelayRemoveTime = Clock::RealTime() + AssetBundleModule::DelayRemoveTime;
        packs.DelayRemoveAssetBundle(self);
    } else if (packs.CheckInDelayRemoveList(*this)) {
        DelayRemoveTime = 0;
    } else {
        packs.RemoveAssetBundle(name);
    }
}

void LoadedAB::Unload(bool isReset) {
    const auto referrers = std::exchange(m_DependenciesByList, {});
    if (!isReset) {
        AssetBundleModule& packs = *AssetBundleModule::GetInst();
        for (const std::string& needed : m_Needs)
            if (const auto pack = packs.GetLoadedAssetBundle(needed))
                pack->UnloadMode &= UnloadMode;  // assets that stay in memory use those of the needed packs
        for (const std::string& referrer : referrers)
            if (packs.GetLoadedAssetBundle(referrer))
                packs.RemoveAssetBundle(referrer);  // only packs that need each other still have referrers here
        packs.ReleaseNeeds(m_Needs, name);
    }
    m_AssetDict.clear();
    if (m_AssetBundle)
        m_AssetBundle->Unload(UnloadMode);
    m_AssetBundle = nullptr;
}

Object* LoadedAB::GetAsset(std::string_view assetName, const ClassInfo* type) {
    const std::string key = ToLower(assetName);
    if (Object* const cached = FindCached(key, type))
        return cached;
    Object* const asset = m_AssetBundle ? m_AssetBundle->Load(key, type) : nullptr;
    CacheAsset(key, asset);
    return asset;
}

std::shared_ptr<AssetLoad> LoadedAB::GetAssetAsync(std::string_view assetName, const AssetLoadCallBack& callback, const ClassInfo* type) {
    std::string key = ToLower(assetName);
    if (Object* const cached = FindCached(key, type)) {
        callback(cached);
        return nullptr;
    }
    // For one picture, reads all pictures of the pack: the others will be needed soon.
    auto read = type == &Class<Sprite>::Info() ? m_AssetBundle->LoadAllLater(type) : m_AssetBundle->LoadLater(key, type);
    return std::make_shared<AssetLoad>(
        m_AssetBundle.Get(), std::move(read), callback,
        AssetLoad::Cache(nullptr, [self = shared_from_this(), key = std::move(key), type](const auto& assets, const auto& callbacks) {
            self->CacheLoadedAssets(key, type, assets, callbacks);
        }));
}

void LoadedAB::CacheLoadedAssets(const std::string& assetName, const ClassInfo* type, const std::vector<Object*>& assets,
                                 const AssetLoadCallBack& callback) {
    for (Object* const asset : assets)
        CacheAsset(ToLower(asset->Name()), asset);
    callback(FindCached(assetName, type));
}

void LoadedAB::LoadAllAssets() {
    for (Object* const asset : m_AssetBundle->LoadAll())
        CacheAsset(ToLower(asset->Name()), asset);
}

Object* LoadedAB::FindCached(std::string_view key, const ClassInfo* type) const {
    if (const auto cached = m_AssetDict.find(key); cached != m_AssetDict.end())
        for (const Use<Object>& asset : cached->second)
            if (asset && (!type || asset->GetClass().IsA(*type)))
                return asset.Get();
    return nullptr;
}

void LoadedAB::CacheAsset(std::string_view key, Object* asset) {
    if (asset && !FindCached(key, &asset->GetClass()))
        m_AssetDict[std::string(key)].emplace_back(asset);
}
