#include "client/assets/packs/BundleLoadManager.h"

#include "client/assets/CacheStream.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/LoadedAB.h"
#include "client/boot/StringConst.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/AppConst.h"
#include "client/framework/MyComponentCtrl.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"

namespace {

void ShowText(int message) {
    ResourceUpdateModule::GetInst()->SetUIText(StringConst::GetText(message).value_or(""), "", "");
}

}  // namespace

BundleLoadManager* BundleLoadManager::GetInst(SceneObject* host) {
    if (!m_Instance)
        m_Instance = SceneObject::FindComponent<BundleLoadManager>();  // the facade may have made it
    if (!m_Instance)
        m_Instance = MyComponentCtrl::Attach<BundleLoadManager>("_BundleLoadManager", false, host, true, true);
    return m_Instance.Get();
}

void BundleLoadManager::ABLoadMgrInit(std::function<void()> initOk) {
    // An earlier one may still wait for its list or for the player: both would go on with the new list.
    StopAllRoutines();
    ResetDownload();
    m_InitOk = std::move(initOk);
    StartRoutine(LoadAll());
}

void BundleLoadManager::BeginAnew() {
    AssetBundleModule::GetInst()->AssetBundleModuleReset();  // no pack can be opened twice, not even in another version
    m_BeginsAnew = true;
    ABLoadMgrInit(m_InitOk);
}

bool BundleLoadManager::MayBeginAnewUnasked() { return std::exchange(m_MayBeginAnewUnasked, false); }

Routine BundleLoadManager::LoadAll() {
    const Ref<ResourceUpdateModule> update = ResourceUpdateModule::GetInst();
    if (!update)
        co_return Log::Error("The game's packs can't be loaded: there is no ResourceUpdateModule.");
    AssetBundleModule::SetSourceAssetBundleURL(update->Url());
    const auto isAllFromServer = [] { return ResourceUpdateModule::IsMiniClient() || ResourceUpdateModule::IsServerNew(); };
    if (std::exchange(m_BeginsAnew, false) || (isAllFromServer() && !update->isClientFileDown())) {
        // Without its version, what comes from the server would belong to none.
        update->TryDownloadClientVersionFile();
        co_await Until([update] { return update->isClientFileDown(); });
    }
    if (isAllFromServer() || !update->ExistsDPathFileList() || !update->CheckFileTxtMD5Ok()) {
        update->TryDownloadFileTxt(true);
        co_await Until([update] { return update->CheckFileTxtMD5Ok(); });
    }
    AssetBundleModule::Initialize();
    co_await Until([] { return AssetBundleModule::GetInst()->AssetBundleManifestObject() != nullptr; });
    update->CheckLocalPathABFileList();
    co_await EndOfFrame();

    if (isAllFromServer() || !update->NeedUpdateABFileList().empty()) {
        update->ChangeUIState(UIResUpdateStateEnum::ResUpdating);
        update->CheckPatchABFileDiff();
        co_await Until([update] { return update->IsContinueDownloadABFile(); });
        co_await Until(&ResourceUpdateModule::IsVerifyListWritten);  // without those that are replaced now
        co_await DownloadPatchABFiles();
        co_await Until([this] { return IsPatchOver(); });
        if (update->IsResetting)
            co_return;
    } else {
        update->ChangeUIState(UIResUpdateStateEnum::LoadResource);
        ShowText(BootTextId::LoadingResources);
    }

    update->SetPatchFileListToDPath();
    update->SetIsMiniClient(false);
    ResetDownload();
    const auto isPreloaded = std::make_shared<bool>(false);
    StartRoutine(AssetBundleModule::GetInst()->PreloadOnStart([isPreloaded] { *isPreloaded = true; }));
    co_await Until([isPreloaded] { return *isPreloaded; });
    if (m_InitOk)
        m_InitOk();

    // The game goes on, and the update screen may be gone. The update is complete once the disk has all of it.
    ResourceUpdateModule::TakeVersionFromPacks();
    co_await Until(&ResourceUpdateModule::IsVerifyListWritten);
    ResourceUpdateModule::RefreshDPathManifestFileAndClientJson();
    m_IsBundleInitOk = m_MayBeginAnewUnasked = true;
    CacheStream::Clear();
}

bool BundleLoadManager::IsPatchOver() {
    ResourceUpdateModule& update = *ResourceUpdateModule::GetInst();
    if (update.IsResetting) {
        ShowText(BootTextId::Connecting);
        return true;
    }
    if (m_PatchABLoadedNum < m_PatchABTotal)
        return false;
    update.ChangeUIState(UIResUpdateStateEnum::LoadResource);
    ShowText(BootTextId::LoadingResources);
    return true;
}

// --- Names and copies ---

std::string BundleLoadManager::FullABNameToShortABName(std::string_view packName) {
    return Replace(packName.substr(packName.rfind('/') + 1), AppConst::ExtName, "");
}

std::string BundleLoadManager::FullAssetNameToShortAssetName(std::string_view path) {
    const std::string_view file = path.substr(path.rfind('/') + 1);
    const std::size_t dot = file.rfind('.');
    if (dot == file.npos)
        throw RangeError("The asset path " + std::string(path) + " has no ending.");
    return std::string(file.substr(0, dot));
}

SceneObject* BundleLoadManager::InstantiateObject(const Object* original, std::string name, Transform* parent) {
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

const Class<BundleLoadManager> BundleLoadManager::s_Class("BundleLoadManager",
                                                          [](Builder<BundleLoadManager>& c) { c.Base<Behaviour>(); });
