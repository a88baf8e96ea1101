// From the logo to the login screen, and the settings that the file server has for this build.
#include "client/boot/LaunchManager.h"

#include "client/boot/DiskSpace.h"
#include "client/boot/GameManager.h"
#include "client/boot/Main.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"
#include "client/config/DebugConfig.h"
#include "client/config/ServerListConfig.h"
#include "client/config/StringConst.h"
#include "client/config/package/EnhancedPackageConfig.h"
#include "client/config/package/PackageConfig.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/login/LoginManager.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/scripting/Util.h"
#include "client/sdk/ProductConfig.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/device/Device.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/object/Errors.h"

namespace {

constexpr const char* PackageFile = "package.json";
constexpr const char* PackageConfigFile = "package_config.json";
constexpr const char* ProductFile = "product.json";
constexpr const char* GroupFile = "group.json";
constexpr const char* ServerListFile = "/server_list.json";  // this file and the next two are in the group's folder
constexpr const char* NoticeFile = "/notice.json";
constexpr const char* DebugFile = "/debug.json";

// Makes each URL a new one, so that no cache answers with an old copy. The format has minutes in place of the month, too.
std::string FreshCopy() { return "?v=" + ToText(WallClock::Local(), "yyyymmddhhmmss"); }

std::string BootText(int message) { return StringConst::GetText(message).value_or(""); }

// Shows an error and never ends: the player's OK begins anew with the first file, since an earlier one may have named a wrong address
// or folder.
Routine TellAndBeginAnew(std::string text, bool resumesPictures = false) {
    const Ref update = ResourceUpdateModule::GetInst();
    update->PausePlayLoadingImage();
    UI_MessageBox_Manager::Tell(text, {update.Get(), [update, resumesPictures] {
                                           if (resumesPictures)
                                               update->StartPlayLoadingImage(false);
                                           update->ReConnectServerAndDownload();
                                       }});
    co_await Until([] { return false; });
}

// Files::Write needs room for the old and the new file until the new one is complete. On a full disk, Store overwrites the old file
// instead. If the program ends in the middle of that, the next start downloads the file again.
void Store(const std::string& path, const std::string& bytes) {
    if (Files::Holds(path, bytes))
        return;
    try {
        Files::Write(path, bytes);
    } catch (const FileError&) {
        Files::WriteInPlace(path, bytes);
    }
}

// Accepts complete JSON of this kind. A public network may answer with its sign-in page, and a file may be cut off.
HttpDownloader::Acceptance Is(Json::Kind kind) {
    return [kind](const std::string& bytes) {
        try {
            return Json::Parse(bytes).GetKind() == kind;
        } catch (const JsonError&) {
            return false;
        }
    };
}

}  // namespace

LaunchManager& LaunchManager::Instance() {
    static const std::shared_ptr<LaunchManager> instance(new LaunchManager);
    return *instance;
}

std::string LaunchManager::PackageConfigFilePath() const { return dataPath + PackageConfigFile; }

std::string LaunchManager::DebugFilePath() const {
    if (!curGroup)
        throw MissingReference("启动文件未加载，当前可能是测试环境。");
    return dataPath + curGroup->group.value_or("") + DebugFile;
}

// --- The start ---

Routine LaunchManager::Start() {
    const Ref<ResourceUpdateModule> update = ResourceUpdateModule::GetInst();
    co_await update->ShowUpdate();
    const Ref<UI_ResUpdate_Panel_Update> screen = update->UpdatePanel();
    if (!screen)
        co_return;  // the log says why

    screen->ShowConnecting();
    co_await Connect();
    co_await screen->ShowConnected();  // closes the logo
    co_await Download();               // updates and loads the packs
    Main::CreateGameManagerObj();      // starts the scripts, which may ask the player for consent
    co_await Until([] { return GameManager::IsPrivacyOk && LoginManager::Instance(); });
    GameManager::Instance()->Init();
    LoginManager::Instance()->LoginScreenHandler = {update.Get(), &ResourceUpdateModule::ReleaseModule};
    LoginManager::Instance()->ShowLoginPanel();
    screen->SetText(BootText(BootTextId::LoadingResources), "");
}

// --- Which servers there are, and what they say of this client ---

Routine LaunchManager::Connect() {
    NoticeMgr::Instance().CloseNoticeUI();  // a notice of the previous start may still be open
    dataPath = Util::DataPath();
    downloader = std::make_shared<HttpDownloader>(Split(Client::FileServerUrl(), ';'));
    Client::AnsweringFileServer = downloader->BaseUrl();
    co_await WaitForNetwork();

    co_await DownloadPackageConfig();
    LocateChannel();

    co_await DownloadEnhancedPackageConfig();
    EnhancedPackageConfig products;
    if (!products.Load(PackageConfigFilePath()))
        Log::Error("Failed to load package_config!");
    ProductConfig::hasSeverConfig = false;
    if (const auto* const product = products.FindProductPackage()) {
        co_await DownloadProductConfigAndWriteToFile(product->productUrl);
        if (!ProductConfig::Instance().Load(dataPath + ProductFile))
            Log::Error("Failed to load product config!");
    }

    co_await DownloadGroupConfig();
    co_await LocateGroup();
    co_await DownloadGroupFiles(*curGroup->group);
    co_await LoadGroupFiles(*curGroup->group);
}

Routine LaunchManager::WaitForNetwork() {
    if (!Device::IsReachable())
        co_await TellAndBeginAnew(BootText(BootTextId::NoNetwork), true);
}

// --- Fetching ---

Routine LaunchManager::DownloadPackageConfig() { co_await DownloadAndWriteToFile(PackageFile, Is(Json::Kind::Array)); }
Routine LaunchManager::DownloadEnhancedPackageConfig() { co_await DownloadAndWriteToFile(PackageConfigFile, Is(Json::Kind::Array)); }
Routine LaunchManager::DownloadGroupConfig() { co_await DownloadAndWriteToFile(GroupFile, Is(Json::Kind::Array)); }

Routine LaunchManager::DownloadGroupFiles(std::string group) {
    co_await DownloadAndWriteToFile(group + ServerListFile, Is(Json::Kind::Object));
    for (const char* const file : {NoticeFile, DebugFile})
        co_await DownloadAndWriteToFile(group + file, {});  // with any content: players can play even if it can't be read
}

Routine LaunchManager::DownloadAndWriteToFile(std::string file, HttpDownloader::Acceptance accept) {
    const auto download = downloader;  // a copy: if the start begins anew, the member is replaced
    co_await download->Download(file + FreshCopy(), std::move(accept));
    if (const std::string error = WriteToFile(file, *download); !error.empty()) {
        Log::Warning("[DownloadAndWriteToFile]" + error);
        co_await TellAndBeginAnew(DiskSpace::WhyFailed(*download, BootText(BootTextId::ServerListFailed)));
    }
    Client::AnsweringFileServer = download->BaseUrl();
}

Routine LaunchManager::DownloadProductConfigAndWriteToFile(std::string productUrl) {
    if (!Util::IsAbsoluteHttpPath(productUrl))
        productUrl = Client::AnsweringFileServer + productUrl;
    const auto download = std::make_shared<HttpDownloader>(std::vector{productUrl});
    co_await download->Download(FreshCopy(), Is(Json::Kind::Object));
    if (const std::string error = WriteToFile(ProductFile, *download); !error.empty()) {
        Log::Error("[DownloadProductConfigAndWriteToFile]" + error);
        co_await TellAndBeginAnew(DiskSpace::WhyFailed(*download, Format(BootText(BootTextId::LoadFailed), "ProductConfig")));
    }
}

// What went wrong with the download or with storing it; empty when nothing did.
std::string LaunchManager::WriteToFile(const std::string& file, const HttpDownloader& download) const try {
    if (download.error().empty()) {
        const std::string path = Files::Below(dataPath, file);
        Files::MakePlace(path);
        Store(path, *download.bytes());
    }
    return download.error();
} catch (const FileError& error) {
    return error.what();
}

// --- Reading. If the game can do without a file that can't be read, it goes on. ---

void LaunchManager::LocateChannel() const {
    PackageConfig packages;
    if (!packages.Load(dataPath + PackageFile))
        Log::Error("Failed to load package config!");
    const PackageConfig::Group* const package = packages.FindPackage(Device::Profile().ApplicationId);
    Client::ChannelToLocateGroup = static_cast<int>(Client::ChannelToGetGoodsId() + std::int64_t(package ? package->id : 0));
}

Routine LaunchManager::LocateGroup() {
    GroupConfig groups;
    if (!groups.Load(dataPath + GroupFile))
        Log::Error("Failed to load group config!");
    const auto tell = [](std::string_view pattern) {
        return Format(pattern, Client::FileServerUrl(), Client::Version, Client::ChannelToLocateGroup);
    };
    DebugLog::Log(tell("FindGroup:Url[{0}],Version[{1}],Channel[{2}]"));
    const GroupConfig::Group* const group = groups.FindGroup(Client::Version, Client::ChannelToLocateGroup);
    if (!group) {
        Log::Error(tell("Failed to location group! Url[{0}],Client.version[{1}],Channel[{2}]"));
        co_await TellAndBeginAnew(tell(BootText(BootTextId::VersionOrChannelNotFound)));
    }
    if (const std::string folder = group->group.value_or(""); folder.empty() || Files::LeadsOut(folder)) {
        Log::Error("group.json: The \"group\" of this client's entry is no folder below the file server: " + folder);
        co_await TellAndBeginAnew(BootText(BootTextId::ServerListFailed));
    }
    curGroup = *group;  // only now that its folder has been checked, since scripts may read it at any time
}

Routine LaunchManager::LoadGroupFiles(std::string group) {
    const std::string folder = dataPath + group;
    ServerListConfig& servers = ServerListConfig::Instance();
    if (!servers.Load(folder + ServerListFile)) {
        Log::Error("Failed to load serverlist config!");
        if (servers.GetServerList().empty())
            co_await TellAndBeginAnew(BootText(BootTextId::ServerListFailed));
    }
    if (!NoticeMgr::Instance().Load(folder + NoticeFile))
        DebugLog::LogError("Failed to load server notice list config!");
    if (!DebugConfig::Instance().Load(folder + DebugFile))
        DebugLog::LogError("Failed to load server debug config!");
    ResourceUpdateModule::GetInst()->ShowLoadingPictures();
}
