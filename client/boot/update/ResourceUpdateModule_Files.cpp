// Downloads files from the patch server, and deletes everything that was downloaded, for example when the player clears the cache.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/boot/DiskSpace.h"
#include "client/boot/GameManager.h"
#include "client/boot/LaunchManager.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/config/StringConst.h"
#include "client/framework/AppConst.h"
#include "client/framework/DebugLog.h"
#include "client/login/LoginManager.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/net/HttpDownloader.h"
#include "client/net/Net.h"
#include "client/scripting/Util.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Preferences.h"
#include "engine/log/Log.h"

void ResourceUpdateModule::SaveBytesToFile(std::string_view name, std::string_view bytes) {
    Files::WriteInPlace(Files::Below(s_DPathOfPlatform, name), bytes);
}

void ResourceUpdateModule::NoteDownload(const AssetBundleMD5& pack) { m_MeasuredPacks.insert_or_assign(pack.name, pack); }

// Calls the function. An exception counts as false, too: on a full disk, for example, the player can make room and try again.
bool ResourceUpdateModule::IsTaken(const BytesCallback& complete, const Bytes& bytes) try {
    return complete(bytes);
} catch (const std::exception& error) {
    Log::Error(error.what());
    return false;
}

Routine ResourceUpdateModule::DownloadAndWriteToFile(std::string name) {
    const auto save = [name](const Bytes& bytes) {
        SaveBytesToFile(name, *bytes);
        return true;
    };
    return Download(name, save);
}

Routine ResourceUpdateModule::Download(std::string name, BytesCallback complete) {
    const std::string file = "/" + m_PlatformName + "/" + name;
    const auto downloader = std::make_shared<HttpDownloader>(std::vector{m_Url});
    while (true) {
        co_await downloader->Download(file);
        if (downloader->error().empty() && IsTaken(complete, downloader->bytes()))
            co_return;
        Log::Warning(Format("[DownloadAndWriteToFile]{0},{1}", file, downloader->error()));
        co_await AskToRetry(DiskSpace::WhyFailed(*downloader, StringConst::GetText(BootTextId::DownloadFailed).value_or("")));
    }
}

Routine ResourceUpdateModule::AskToRetry(std::string text) {
    const auto isAnswered = std::make_shared<bool>(false);
    PausePlayLoadingImage();
    UI_MessageBox_Manager::Tell(std::move(text), {this, [isAnswered] { *isAnswered = true; }});
    co_await Until([isAnswered] { return *isAnswered; });
    StartPlayLoadingImage(false);
}

// --- Clearing the cache ---

void ResourceUpdateModule::DeleteLocalCache() {
    DebugLog::LogWarningFormat("DeleteLocalCache:{0}", s_DPathOfPlatform);
    DropVerifyList();
    try {
        // First the files that say what is complete: if the program is killed in the middle, they mustn't name packs that are deleted.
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

void ResourceUpdateModule::DeleteLocalCacheDialog() {
    PausePlayLoadingImage();
    // When the player answers, the login screen may be there, and this module destroyed.
    const Ref<ResourceUpdateModule> self = this;
    const auto clear = [self] {
        if (self) {
            self->StopStart();
            self->StartRoutine(self->Reset());
        } else {
            DeleteLocalCache();
            if (const Ref login = LoginManager::Instance())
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

Routine ResourceUpdateModule::Reset() {
    while (AssetBundleModule::GetInst() && AssetBundleModule::GetInst()->IsLoadingAB())
        co_await NextFrame();
    // If the packs were complete, the scripts have started, and wait for the player's consent or have failed. They end with the packs,
    // as do all panels, also the update screen, and start again once there are packs.
    const bool haveScriptsBegun = ResourceManager::GetInst()->ResourceLoadOk();
    ResourceManager::GetInst()->SetResourceLoadOk(false);
    if (const Ref<GameManager> game = haveScriptsBegun ? GameManager::Instance() : nullptr) {
        co_await game->Reset();
        game->StartRoutine(game->StartWhenLoaded());
    }
    if (const Ref packs = AssetBundleModule::GetInst())
        packs->AssetBundleModuleReset();
    Net::Instance().Close();
    ResourceManager::Reset();
    UI_MessageBox_Manager::GetInst()->ClearAll();  // questions about what has just ended

    // Comes last, to delete also what was downloaded until now. Afterwards, the packs are as after an installation.
    DeleteLocalCache();
    FindInstalled();
    StartRoutine(LaunchManager::Instance().Start());
}
