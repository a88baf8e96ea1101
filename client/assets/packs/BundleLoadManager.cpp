#include "client/assets/packs/BundleLoadManager.h"

#include "client/assets/CacheStream.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/LoadedAB.h"
#include "client/boot/StringConst.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/MyComponentCtrl.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

BundleLoadManager* BundleLoadManager::GetInst(SceneObject* host) {
    if (!m_Instance)
        m_Instance = SceneObject::FindComponent<BundleLoadManager>();  // the facade may have made it
    if (!m_Instance)
        m_Instance = MyComponentCtrl::Attach<BundleLoadManager>("_BundleLoadManager", false, host, true, true);
    return m_Instance.Get();
}

Routine BundleLoadManager::ABLoadMgrInit() {
    BeginLoading();
    co_await Until([] { return m_IsLoaded; });
}

void BundleLoadManager::BeginLoading() {
    // An earlier one may still wait for its list or for the player: both would go on with the new list.
    StopAllRoutines();
    ResetDownload();
    m_IsLoaded = m_IsBundleInitOk = false;
    StartRoutine(LoadAll());
}

void BundleLoadManager::BeginAnew() {
    AssetBundleModule::GetInst()->AssetBundleModuleReset();  // no pack can be opened twice, not even in another version
    ResourceUpdateModule::SetServerNew();
    BeginLoading();
}

bool BundleLoadManager::MayBeginAnewUnasked() { return std::exchange(m_MayBeginAnewUnasked, false); }

Routine BundleLoadManager::LoadAll() {
    const Ref<ResourceUpdateModule> update = ResourceUpdateModule::GetInst();
    if (!update)
        co_return Log::Error("The game's packs can't be loaded: there is no ResourceUpdateModule.");
    AssetBundleModule::SetSourceAssetBundleURL(update->Url());
    if (ResourceUpdateModule::IsServerNew())
        co_await update->TryDownloadClientVersionFile();
    if (ResourceUpdateModule::IsServerNew() || !update->CheckFileTxtMD5Ok())
        co_await update->DoDownloadFileTxt();
    AssetBundleModule::Initialize();
    co_await Until([] { return AssetBundleModule::GetInst()->AssetBundleManifestObject() != nullptr; });

    update->CheckLocalPathABFileList();
    co_await EndOfFrame();
    if (ResourceUpdateModule::IsServerNew() || !update->NeedUpdateABFileList().empty()) {
        update->ChangeUIState(UIResUpdateStateEnum::ResUpdating);
        co_await update->CheckPatchABFileDiff();
        co_await update->StoreVerifyList();  // without those that are replaced now
        co_await DownloadPatchABFiles();
    }
    update->SetPatchFileListToDPath();
    ResourceUpdateModule::SetIsMiniClient(false);
    ResetDownload();

    update->ChangeUIState(UIResUpdateStateEnum::LoadResource);
    update->SetUIText(StringConst::GetText(BootTextId::LoadingResources).value_or(""), "", "");
    co_await AssetBundleModule::GetInst()->PreloadOnStart();
    m_IsLoaded = true;

    // The game goes on, and the update screen may be gone. The update is complete once the disk has all of it.
    ResourceUpdateModule::TakeVersionFromPacks();
    co_await Until(&ResourceUpdateModule::IsVerifyListWritten);
    ResourceUpdateModule::RefreshDPathManifestFileAndClientJson();
    m_IsBundleInitOk = m_MayBeginAnewUnasked = true;
    CacheStream::Clear();
}

const Class<BundleLoadManager> BundleLoadManager::s_Class("BundleLoadManager", [](Builder<BundleLoadManager>& c) { c.Base<Behaviour>(); });
