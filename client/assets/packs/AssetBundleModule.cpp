#include "client/assets/packs/AssetBundleModule.h"

#include "client/assets/packs/AssetLoad.h"
#include "client/assets/packs/BundleLoadRequest.h"
#include "client/config/ClientConfig.h"
#include "client/config/DebugConfig.h"
#include "client/config/LanguageMgr.h"
#include "client/config/device/DeviceTool.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"

#include <algorithm>
#include <ranges>

namespace {

// Logs what the callback of a load throws, so that other loads go on.
template <class F> void GoOnAfterErrors(std::string_view what, F&& step) try { step(); } catch (const std::exception& error) {
    const std::string stack = StackOf(error);  // the callback is often a script that fills a new panel
    Log::Error(std::string(what) + error.what() + (stack.empty() ? "" : "\n" + stack));
}

}  // namespace

void AssetBundleModule::Initialize() {
    if (s_Instance && !s_Instance->IsActiveAndEnabled())  // scripts have disabled it
        DestroyNow(s_Instance.Get());
    if (!s_Instance) {
        SceneObject* const object = SceneObject::Create("AssetBundleModule");
        s_Instance = object->AddComponent<AssetBundleModule>();
        object->KeepAcrossLoads();
        Log::Info("[AssetBundleModule.Initialize]Initialize instance");
    }
    AssetBundleModule& packs = *s_Instance;
    packs.AssetBundleModuleReset();
    const std::string configType = DebugConfig::Ask(&DebugConfig::GetConfigType);
    if (configType.empty())
        Log::Warning("[AssetBundleModule.Initialize]config type is empty");
    packs.SetConfigVariantName(configType);
    packs.SetReviewUIVariantName(Client::Client_Config().ReviewUI);
    packs.SetReviewArtVariantName(Client::Client_Config().ReviewArtContent);
    s_ReleaseMode = DeviceTool::MemoryLevel() == DeviceLevel::High ? AssetBundleReleaseMode::DELAY : AssetBundleReleaseMode::IMMEDIATELY;
}

void AssetBundleModule::SetManifest(PackManifest* manifest) {
    m_Manifest = manifest;
    if (manifest)
        allVariantBundles = manifest->PacksWithVariant();
}

void AssetBundleModule::AssetBundleModuleReset() {
    CloseAll();
    activeVariants = {};
    allVariantBundles.clear();
    variantRemapCache.clear();
}

void AssetBundleModule::CloseAll() {
    for (const auto& [name, request] : std::exchange(bundleLoads, {}))
        request->Drop();
    for (const auto& [name, pack] : std::exchange(loadedBundles, {}))
        pack->Unload(true);
    delayRemoveList.clear();
    assetLoads.clear();
}

// --- Names ---

std::string AssetBundleModule::PlatformName() {
    if (Device::Profile().IsEditor)
        return "";
    switch (Device::Profile().Kind) {
    case Platform::Android: return "Android";
    case Platform::IPhone: return "iOS";
    case Platform::Windows: return "Windows";
    case Platform::MacOs: return "OSX";
    case Platform::WebGl: return "WebGL";
    }
    return "";
}

std::string AssetBundleModule::GetABFileName(std::string_view, std::string_view name, std::string_view extension) {
    const auto found = fileNameCache.find(name);
    return found != fileNameCache.end() ? found->second
                                        : fileNameCache.try_emplace(name, std::string(name) + std::string(extension)).first->second;
}

std::string AssetBundleModule::FullABNameToShortABName(std::string_view packName) {
    return Replace(packName.substr(packName.rfind('/') + 1), AppConst::ExtName, "");
}

std::string AssetBundleModule::RemapVariantName(const std::string& packName) {
    if (const auto known = variantRemapCache.find(packName); known != variantRemapCache.end())
        return known->second;
    const std::string lower = ToLower(packName);
    const std::string base = packName.ends_with(AppConst::ExtName) ? lower : lower.substr(0, lower.rfind('.'));

    // The index in activeVariants of the variant that a name ends in, or the array's size if that isn't active.
    const auto rankOf = [&](std::string_view name) {
        const std::string_view variant = name.substr(base.size() + 1);
        return std::ranges::find_if(activeVariants, [&](const auto& active) { return !active.empty() && active == variant; }) -
               activeVariants.begin();
    };
    const std::string* chosen = nullptr;
    for (const std::string& name : allVariantBundles)
        if (name.starts_with(base) && name.rfind('.') == base.size() && (!chosen || rankOf(name) < rankOf(*chosen)))
            chosen = &name;
    if (!chosen)
        return lower;
    if (rankOf(*chosen) == std::ssize(activeVariants))
        Log::Error("[RemapVariantName]Ambigious asset bundle variant chosen because there was no matching active variant: " + *chosen);
    return variantRemapCache.try_emplace(packName, *chosen).first->second;
}

void AssetBundleModule::SetReviewUIVariantName(std::string_view name) { activeVariants[2] = ToLower(name); }
void AssetBundleModule::SetReviewArtVariantName(std::string_view name) { activeVariants[3] = ToLower(name); }
void AssetBundleModule::GetLanguageGameSetting() { SetLanguageVariantName(LanguageMgr::Instance().Variant()); }

// --- Packs ---

bool AssetBundleModule::CheckAndListenLoadFinish(Callback<void()> listener) {
    if (!IsLoadingAB())
        return false;
    loadFinishListener = std::move(listener);
    return true;
}

void AssetBundleModule::NotifyLoadFinish() {
    if (loadFinishListener && !IsLoadingAB())
        std::exchange(loadFinishListener, nullptr)();
}

std::shared_ptr<LoadedAB> AssetBundleModule::GetLoadedAssetBundle(std::string_view packName, std::string_view referrer) {
    const auto pack = loadedBundles.find(packName);
    if (pack == loadedBundles.end())
        return nullptr;
    // The packs that this one needs are loaded, too: they were loaded first, and have this one among their referrers.
    const auto loaded = pack->second;
    if (!referrer.empty())
        loaded->AddDependenciesBy(referrer);
    return loaded;
}

void AssetBundleModule::LoadAssetBundleAsync(const std::string& packName, const std::string& referrer, LoadedABType type,
                                             const AssetBundleLoadCallBack& callback) {
    if (const auto pending = bundleLoads.find(packName); pending != bundleLoads.end()) {
        pending->second->AddCallBack({nullptr, [referrer, type, callback](LoadedAB* pack) {
                                          if (pack)
                                              pack->AddDependenciesBy(referrer, type);
                                          callback(pack);
                                      }});
        return;
    }
    if (const auto known = loadedBundles.find(packName); known != loadedBundles.end()) {
        const auto pack = known->second;
        pack->AddDependenciesBy(referrer, type);
        return callback(pack.get());
    }
    m_RequestedNow.push_back(packName);
    RequestDependencies(packName);
    auto request = std::make_shared<BundleLoadRequest>(packName, referrer, type, callback);
    // Packs that need each other can't wait for each other. So this pack doesn't wait for packs that are still in
    // m_RequestedNow, but only becomes their referrer once they are loaded. m_Circles remembers that until the other
    // pack's request is made here and gets a callback for it.
    std::erase_if(
        request->Awaited, [&](const std::string& needed) { return std::ranges::find(m_RequestedNow, needed) != m_RequestedNow.end(); });
    std::erase_if(m_Circles, [&](const auto& circle) {
        if (circle.first != packName)
            return false;
        request->AddCallBack({nullptr, [referrer = circle.second](LoadedAB* pack) {
                                  if (pack && loadedBundles.contains(referrer))
                                      pack->AddDependenciesBy(referrer);
                              }});
        return true;
    });
    m_RequestedNow.pop_back();
    bundleLoads.try_emplace(packName, std::move(request));
}

void AssetBundleModule::RequestDependencies(const std::string& packName) {
    constexpr std::size_t LongestChain = 100;  // no game needs as many; a longer chain, in a damaged manifest, could overflow the stack
    if (!m_Manifest)
        return;
    if (m_RequestedNow.size() > LongestChain)
        return Log::Error("too many packs need each other in a row: what " + packName + " needs is left out");
    for (const std::string& needed : m_Manifest->DirectDependencies(packName)) {
        const std::string name = RemapVariantName(needed);
        if (name.empty()) {
            Log::Error("[LoadDependencies] there is an empty dependence:" + packName);
        } else if (std::ranges::find(m_RequestedNow, name) != m_RequestedNow.end()) {
            Log::Error("the packs " + name + " and " + packName + " need each other");
            m_Circles.emplace_back(name, packName);
        } else {
            LoadAssetBundleAsync(name, packName, LoadedABType::UNLOAD_BY_DEPENDENCES, {});
        }
    }
}

void AssetBundleModule::LoadBundleAsset(const std::string& packName, const std::string& assetName, LoadedABType type,
                                        const AssetLoadCallBack& callback, std::string_view referrer, const ClassInfo* assetType,
                                        bool unloadObjects) {
    const std::string name = RemapVariantName(packName);
    LoadAssetBundleAsync(
        name, std::string(referrer.empty() ? RootReference : referrer), type,
        {this, [=, this](LoadedAB* pack) { OnAssetBundleLoaded(pack, name, assetName, callback, assetType, unloadObjects); }});
}

void AssetBundleModule::OnAssetBundleLoaded(LoadedAB* pack, const std::string& packName, const std::string& assetName,
                                            const AssetLoadCallBack& callback, const ClassInfo* assetType, bool unloadObjects) {
    if (pack && !unloadObjects)
        pack->UnloadMode = false;
    if (!callback)
        return;
    if (!pack || assetName.empty())
        return callback(nullptr);
    const std::string key = packName + "." + assetName + (assetType ? "." + assetType->Name : "");
    const auto pending = assetLoads.find(key);
    // If the pack was closed and opened again during the pending load, that load is in vain. It can't be ended here: that would run its
    // callbacks, and the caller may be a text in the middle of a layout. So this request is made anew when that load ends, after the
    // callbacks that wait for it already.
    if (pending != assetLoads.end() && pending->second->IsInVain())
        return pending->second->AddCallBack(
            {this, [=, this](Object*) {
                 OnAssetBundleLoaded(GetLoadedAssetBundle(packName).get(), packName, assetName, callback, assetType, unloadObjects);
             }});
    if (pending != assetLoads.end())
        pending->second->AddCallBack(callback);
    else if (auto load = pack->GetAssetAsync(assetName, callback, assetType))
        assetLoads.try_emplace(key, std::move(load));
}

Object* AssetBundleModule::LoadBundleAssetSync(const std::string& packName, std::string_view assetName, std::string_view referrer,
                                               const ClassInfo& assetType) {
    const std::string name = RemapVariantName(packName);
    if (const auto pack = GetLoadedAssetBundle(name)) {
        Object* const asset = pack->GetAsset(assetName, &assetType);
        if (asset)  // a caller that gets null has nothing to release
            GetLoadedAssetBundle(name, referrer);
        return asset;
    }
    Log::Error("[LoadAssetBundleSync]must preload before use this method:" + name + "," + std::string(assetName));
    DebugLog::LogScriptStack(Log::Level::Warning);
    return nullptr;
}

void AssetBundleModule::UpdateAssetBundleLoad() {
    if (bundleLoads.empty())
        return;
    std::vector<std::string> done;
    for (const auto& [name, request] : bundleLoads)
        if (request->IsDone())
            done.push_back(name);
    for (const std::string& name : done)
        if (const auto found = bundleLoads.find(name); found != bundleLoads.end())  // else a callback has reset everything
            FinishLoad(found->second);
    NotifyLoadFinish();
}

// Ends the load of a pack that has been read, once each pack that it needs is loaded or has failed. Before that, does nothing.
void AssetBundleModule::FinishLoad(std::shared_ptr<BundleLoadRequest> request) {
    const std::string& name = request->name;
    const auto isLoaded = [](const std::string& needed) { return loadedBundles.contains(needed); };
    const auto isPending = [](const std::string& needed) { return bundleLoads.contains(needed); };
    if (std::ranges::any_of(request->Awaited, isPending))
        return;
    if (const auto missing = std::ranges::find_if_not(request->Awaited, isLoaded); missing != request->Awaited.end())
        request->Missing = *missing;
    bundleLoads.erase(name);
    AssetBundleLoadCallBack callback;
    auto pack = request->OnFinish(callback);
    if (pack && request->Missing.empty()) {
        loadedBundles.insert_or_assign(pack->name, pack);
    } else if (pack) {
        Log::Error("[UpdateAssetBundleLoad] " + name + " needs " + request->Missing + ", which could not be loaded");
        pack->Unload(true);
        pack = nullptr;
    } else {
        Log::Error("[UpdateAssetBundleLoad] could not load " + name);
        ForgetPack(name);
    }
    if (!pack)
        GiveUp(*request);
    GoOnAfterErrors("[UpdateAssetBundleLoad] asset:" + name + ",error:", [&] { callback(pack.get()); });
}

// Tells the packs that wait for the failed one, before any callback runs. A callback may request the failed pack again: if the others
// waited for that request, and it for them, none would ever end.
void AssetBundleModule::GiveUp(const BundleLoadRequest& failed) {
    ReleaseNeeds(failed.Awaited, failed.name);
    for (const auto& [name, waiting] : bundleLoads)
        if (std::erase(waiting->Awaited, failed.name))
            waiting->Missing = failed.name;
}

void AssetBundleModule::UpdateAssetLoad() {
    if (assetLoads.empty())
        return;
    std::vector<std::string> keys;
    for (const auto& [key, load] : assetLoads)
        keys.push_back(key);
    for (const std::string& key : keys)
        GoOnAfterErrors("", [&] {
            const auto found = assetLoads.find(key);
            if (found == assetLoads.end() || !found->second->IsDone())
                return;
            const auto load = found->second;
            assetLoads.erase(found);
            load->OnFinish();
        });
    NotifyLoadFinish();
}

void AssetBundleModule::RemoveAssetBundle(const std::string& packName) {
    const auto found = loadedBundles.find(packName);
    if (found == loadedBundles.end())
        return Log::Error("[RemoveAssetBundleBundle]no this loaded bundle:" + packName);
    const bool isUnderWay = !m_Removed.empty();
    m_Removed.push_back(found->second);
    loadedBundles.erase(found);  // first, or packs that need each other would remove each other for ever
    if (isUnderWay)
        return;
    // Unload may call this function for further packs. These are only added to m_Removed, since recursion could overflow the stack.
    for (std::size_t i = 0; i < m_Removed.size(); ++i)
        Attempt([pack = m_Removed[i]] { pack->Unload(false); });
    m_Removed.clear();
}

// Skips packs that could not be loaded: they have no referrers.
void AssetBundleModule::ReleaseNeeds(const std::vector<std::string>& packNames, std::string_view referrer) {
    for (const std::string& name : packNames)
        if (const auto pack = GetLoadedAssetBundle(name))
            pack->RemoveDependenciesBy(referrer);
}

void AssetBundleModule::DelayRemoveAssetBundle(const std::shared_ptr<LoadedAB>& pack) {
    if (!CheckInDelayRemoveList(*pack))
        delayRemoveList.push_back(pack);
}

bool AssetBundleModule::CheckInDelayRemoveList(const LoadedAB& pack) const {
    return std::ranges::any_of(delayRemoveList, [&](const auto& waiting) { return waiting.get() == &pack; });
}

void AssetBundleModule::CheckDelayRemoveAB() {
    const float now = Clock::RealTime();
    // From the last to the first. Works on a copy, since closing a pack may add others to the list.
    for (const auto& pack : std::vector(delayRemoveList) | std::views::reverse) {
        if (pack->DelayRemoveTime > now || !std::erase(delayRemoveList, pack))
            continue;
        if (const auto known = loadedBundles.find(pack->name);
            known != loadedBundles.end() && known->second == pack && pack->IsNoDependenciesBy())
            RemoveAssetBundle(pack->name);
    }
}

void AssetBundleModule::ReleaseDependenceOnChangeScene(int firstFrame) {
    std::vector<std::shared_ptr<LoadedAB>> packs;
    for (const auto& [name, pack] : loadedBundles)
        packs.push_back(pack);
    for (const auto& pack : packs)
        if (loadedBundles.contains(pack->name) && pack->Type == LoadedABType::RELEASE_ROOT_ON_CHANGE_SCENE &&
            !pack->IsOfSceneSince(firstFrame))
            pack->RemoveRootReference();
}

void AssetBundleModule::OnFrame() {
    UpdateAssetBundleLoad();
    UpdateAssetLoad();
}

const Class<AssetBundleModule> AssetBundleModule::s_Class("AssetBundleModule", [](Builder<AssetBundleModule>& c) { c.Base<Behaviour>(); });
