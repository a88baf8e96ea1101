// Files from the patch server, and the way back to an application that has downloaded nothing.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/BundleLoadManager.h"
#include "client/boot/DiskSpace.h"
#include "client/boot/StringConst.h"
#include "client/boot/update/HttpDownloader.h"
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"
#include "client/framework/AppConst.h"
#include "client/framework/AppFacade.h"
#include "client/framework/DebugLog.h"
#include "client/framework/GameManager.h"
#include "client/net/Net.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/notices/NoticeMgr.h"
#include "client/scripting/Util.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Preferences.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"

void ResourceUpdateModule::SaveBytesToFile(std::string_view name, std::string_view bytes) {
    BundleLoadManager::GetInst()->SetABNameAndDownLoadTime(name, Clock::RealTime());
    WriteDownload(name, bytes);
}

void ResourceUpdateModule::NoteDownload(const AssetBundleMD5& pack) {
    BundleLoadManager::GetInst()->SetABNameAndDownLoadTime(pack.name, Clock::RealTime());
    m_MeasuredPacks.insert_or_assign(pack.name, pack);
}

void ResourceUpdateModule::WriteDownload(std::string_view name, std::string_view bytes) {
    const std::string path = Files::Below(s_DPathOfPlatform, name);
    if (Files::Holds(path, bytes))
        return;  // the disk may be full
    Files::MakePlace(path);
    Files::WriteInPlace(path, bytes);
}

// A full disk, too, is something that the player can mend and try again.
bool ResourceUpdateModule::IsTaken(const BytesCallback& complete, const Bytes& bytes) try {
    return complete(bytes);
} catch (const std::exception& error) {
    Log::Error(error.what());
    return false;
}

Routine ResourceUpdateModule::DownloadAndWriteToFile(std::string file, BytesCallback complete) {
    // Another download may replace it meanwhile.
    const std::shared_ptr<HttpDownloader> downloader = m_Downloader;
    while (true) {
        co_await downloader->Download(file);
        if (downloader->error().empty() && IsTaken(complete, downloader->bytes()))
            co_return;
        Log::Warning(Format("[DownloadAndWriteToFile]{0},{1}", file, downloader->error()));
        const auto isAnswered = std::make_shared<bool>(false);
        AskToRetry(DiskSpace::WhyFailed(*downloader, StringConst::GetText(BootTextId::DownloadFailed).value_or("")),
                   [isAnswered] { *isAnswered = true; });
        co_await Until([isAnswered] { return *isAnswered; });
    }
}

void ResourceUpdateModule::AskToRetry(std::string text, std::function<void()> retry) {
    PausePlayLoadingImage();
    UI_MessageBox_Manager::Tell(std::move(text), {this, [this, retry = std::move(retry)] {
                                                      StartPlayLoadingImage(false);
                                                      retry();
                                                  }});
}

// --- Clearing the cache ---

void ResourceUpdateModule::DeleteLocalCache() {
    DebugLog::LogWarningFormat("DeleteLocalCache:{0}", s_DPathOfPlatform);
    DropVerifyList();
    try {
        // First what vouches for the rest: after a kill in the middle, it mustn't name packs that are gone.
        for (const std::string& name : {AppConst::ClientVersionName, AppConst::FilesMD5Name, AppConst::FilesTextVerifyName})
            Files::Delete(s_DPathOfPlatformWithSlash + name);
        Util::CheckAndDeleteAllFilesInDir(s_DPathOfPlatform);
    } catch (const std::exception& error) {
        Log::Exception(error.what());
    }
    NoticeMgr::ClearNoticeVersion();
    for (const std::string& key : {AppConst::VersionCodeOrBuildNumber, AppConst::IsMiniClient, AppConst::DecryptKey})
        Preferences::Delete(key);
}

void ResourceUpdateModule::DeleteLocalCacheDialog(bool isLogin) {
    IsShowDeleteLocalCacheDialog = true;
    PausePlayLoadingImage();
    // The login screen may have come when the player answers.
    const Ref<ResourceUpdateModule> self = this;
    const auto clear = [self, isLogin] {
        if (self && !isLogin) {
            self->BeginAnewWithoutCache();
        } else {
            DeleteLocalCache();
            if (LoginManager* const login = LoginManager::Instance())
                login->JumpToCheckUpdate();
        }
        Util::ClearMemory();
    };
    const auto keep = [self] {
        if (self)
            self->StartPlayLoadingImage(false);
    };
    UI_MessageBox_Manager::Ask(StringConst::GetText(BootTextId::ClearCacheAsk).value_or(""), {nullptr, clear}, {nullptr, keep});
}

void ResourceUpdateModule::BeginAnewWithoutCache() {
    IsResetting = true;
    m_IsContinueDownloadABFile = false;
    StopAllRoutines();
    StartRoutine(Reset());
}

Routine ResourceUpdateModule::Reset() {
    BundleLoadManager::GetInst()->StopAllRoutines();  // or it could come to its end meanwhile, and the game would begin
    while (AssetBundleModule::GetInst() && AssetBundleModule::GetInst()->IsLoadingAB())
        co_await NextFrame();
    // Where the packs were complete, the scripts have begun, and wait for the player's consent or have failed. They and their
    // panels go with the packs, and come back with them.
    const bool haveScriptsBegun = ResourceManager::GetInst()->ResourceLoadOk();
    const Ref<GameManager> game = haveScriptsBegun ? AppFacade::Instance().GetManager<GameManager>("GameManager") : nullptr;
    ResourceManager::GetInst()->SetResourceLoadOk(false);
    ResourceManager::GetInst()->SetResourceLoading(false);
    if (game) {
        co_await game->Reset();
        game->StartRoutine(game->StartWhenLoaded());
    }
    BundleLoadManager::GetInst()->ResetDownload();
    if (AssetBundleModule* const packs = AssetBundleModule::GetInst())
        packs->AssetBundleModuleReset();
    Net::Instance().Close();
    ResourceManager::Reset();
    UI_MessageBox_Manager::GetInst()->ClearAll();  // questions about what has just ended
    SetUIText(StringConst::GetText(BootTextId::Connecting).value_or(""), "", "");

    // As after an installation. Files that somebody has just fetched go too, so this comes last.
    DeleteLocalCache();
    m_IsDown = m_IsClientFileDown = m_CheckFileTxtMD5Ok = false;
    m_ClientVersionType = ClientVersionNewType::None;
    DecideClientVersion();
    LoadInstalledManifest();
    if (game)
        ShowUpdate();  // that was a panel, too
    else if (m_UpdatePanel)
        m_UpdatePanel->StartConnectServer();
}
