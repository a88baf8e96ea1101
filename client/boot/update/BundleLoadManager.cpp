#include "client/boot/update/BundleLoadManager.h"

#include "client/assets/CacheStream.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/LoadedAB.h"
#include "client/assets/packs/UIConfig.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/StringConst.h"
#include "client/framework/AppConst.h"
#include "client/framework/MyComponentCtrl.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

BundleLoadManager* BundleLoadManager::GetInst(SceneObject* host) {
    if (!m_Instance)
        m_Instance = SceneObject::FindComponent<BundleLoadManager>();  // AppFacade may have made it
    if (!m_Instance)
        m_Instance = MyComponentCtrl::Attach<BundleLoadManager>("_BundleLoadManager", false, host, true, true);
    return m_Instance.Get();
}

Routine BundleLoadManager::LoadResource() {
    if (ResourceManager::GetInst()->ResourceLoadOk())
        co_return;
    BeginLoading();
    co_await Until([] { return m_IsLoaded; });
    ResourceManager::GetInst()->SetResourceLoadOk(true);
    try {
        UIConfig::LoadUIConfig();
    } catch (const std::exception& error) {
        Log::Exception(error.what());  // the game can be played without some of its pictures
    }
}

void BundleLoadManager::BeginLoading() {
    // An earlier start may still wait for its file list or for the player. Then both would go on with the new list.
    StopAllRoutines();
    ResetDownload();
    m_IsLoaded = m_IsBundleInitOk = false;
    StartRoutine(LoadAll());
}

// Compares everything with the server again, after a download differed from the file list or a pack couldn't be opened.
void BundleLoadManager::BeginAnew() {
    AssetBundleModule::GetInst()->AssetBundleModuleReset();  // no pack can be opened twice, not even in another version
    ResourceUpdateModule::SetServerNew();
    BeginLoading();
}

Routine BundleLoadManager::LoadAll() {
    const Ref<ResourceUpdateModule> update = ResourceUpdateModule::GetInst();
    if (!update)
        co_return Log::Error("The game's packs can't be loaded: there is no ResourceUpdateModule.");
    SetSourceAssetBundleURL(update->Url());
    if (ResourceUpdateModule::IsServerNew())
        co_await update->TryDownloadClientVersionFile();
    if (ResourceUpdateModule::IsServerNew() || !update->CheckFileTxtMD5Ok())
        co_await update->DoDownloadFileTxt();
    AssetBundleModule::Initialize();
    const Ref<AssetBundleModule> packs = AssetBundleModule::GetInst();
    packs->SetManifest(ResourceUpdateModule::GetMainBundleManifest());
    if (!packs->AssetBundleManifestObject())
        co_await DownloadManifest();

    update->CheckLocalPathABFileList();
    co_await EndOfFrame();
    if (ResourceUpdateModule::IsServerNew() || !update->NeedUpdateABFileList().empty()) {
        update->ChangeUIState(UIResUpdateStateEnum::ResUpdating);
        co_await update->CheckPatchABFileDiff();
        update->ForgetReplacedPacks();
        co_await update->StoreVerifyList();
        update->DeleteUnlistedPacks();
        co_await DownloadPatchABFiles();
    }
    update->SetPatchFileListToDPath();
    ResourceUpdateModule::SetIsMiniClient(false);
    ResetDownload();

    update->ChangeUIState(UIResUpdateStateEnum::LoadResource);
    update->SetUIText(StringConst::GetText(BootTextId::LoadingResources).value_or(""), "", "");
    co_await PreloadOnStart();
    m_IsLoaded = true;

    // The game goes on, and the update screen may be gone. The update is complete once the disk has all of it.
    ResourceUpdateModule::TakeVersionFromPacks();
    co_await Until(&ResourceUpdateModule::IsVerifyListWritten);
    ResourceUpdateModule::RefreshDPathManifestFileAndClientJson();
    m_IsBundleInitOk = m_MayBeginAnewUnasked = true;
    CacheStream::Clear();
}

// Failures are handled in this routine, not in the callback: after a reset has stopped the routine, a late callback mustn't begin the
// update anew beside the next start. Preload does the same.
Routine BundleLoadManager::DownloadManifest() {
    const auto hasCome = std::make_shared<bool>(false);
    const auto take = [hasCome](LoadedAB* pack) {
        Object* const manifest = pack ? pack->GetAsset("AssetBundleManifest", &Class<PackManifest>::Info()) : nullptr;
        AssetBundleModule::GetInst()->SetManifest(static_cast<PackManifest*>(manifest));
        *hasCome = true;
    };
    DownLoadAssetBundle(AssetBundleModule::PlatformName(), {this, take});
    co_await Until([hasCome] { return *hasCome; });
    if (!AssetBundleModule::GetInst()->AssetBundleManifestObject())
        co_await AskToBeginAnew();
}

// --- What is loaded before the game begins ---

Routine BundleLoadManager::PreloadOnStart() {
    const RoutineHandle loads[] = {StartRoutine(PreloadLuaBundles()), StartRoutine(Preload("shader" + AppConst::ExtName)),
                                   StartRoutine(PreloadConfigBundles()), StartRoutine(Preload("se" + AppConst::ExtName))};
    for (const RoutineHandle& load : loads)
        co_await load;
}

Routine BundleLoadManager::PreloadLuaBundles() {
    std::vector<RoutineHandle> loads;
    const Ref manifest = AssetBundleModule::GetInst()->AssetBundleManifestObject();
    if (!manifest)  // scripts that still run may have destroyed it since it came
        co_await AskToBeginAnew();
    for (const std::string& pack : manifest->AllPacks())
        if (pack.find("lua") != pack.npos && pack.find("lua_config") == pack.npos)
            loads.push_back(StartRoutine(Preload(pack)));
    for (const RoutineHandle& load : loads)
        co_await load;
}

Routine BundleLoadManager::PreloadConfigBundles() {
    for (const std::string pack : {"lua_config_client", "lua_config_normal", "lua_config_proto", "lua_config_ui"})
        co_await Preload(pack + AppConst::ExtName);
    AssetBundleModule::GetInst()->LoadTemplateBundles();
    AssetBundleModule::GetInst()->GetLanguageGameSetting();  // sets the language, which decides on the variant of the next pack
    co_await Preload("lua_config_string" + AppConst::ExtName);
}

Routine BundleLoadManager::Preload(std::string packName) {
    const auto isLoaded = std::make_shared<std::optional<bool>>();  // empty until the callback comes
    const auto loaded = [isLoaded](LoadedAB* pack) { *isLoaded = pack != nullptr; };
    AssetBundleModule& packs = *AssetBundleModule::GetInst();
    packs.LoadAssetBundleAsync(
        packs.RemapVariantName(packName), std::string(AssetBundleModule::RootReference), LoadedABType::RESIDENT, {this, loaded});
    co_await Until([isLoaded] { return isLoaded->has_value(); });
    if (!**isLoaded)
        co_await AskToBeginAnew();
}

const Class<BundleLoadManager> BundleLoadManager::s_Class("BundleLoadManager", [](Builder<BundleLoadManager>& c) { c.Base<Behaviour>(); });
