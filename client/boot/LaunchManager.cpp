// The settings that the file server has for this build.
#include "client/boot/LaunchManager.h"

#include "client/boot/StringConst.h"
#include "client/boot/update/HttpDownloader.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/DebugConfig.h"
#include "client/config/package/EnhancedPackageConfig.h"
#include "client/config/package/PackageConfig.h"
#include "client/config/ServerListConfig.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/net/login/notices/NoticeMgr.h"
#include "client/scripting/Util.h"
#include "client/sdk/ProductConfig.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/object/Errors.h"

namespace {

constexpr const char* PackageFile = "package.json";
constexpr const char* PackageConfigFile = "package_config.json";
constexpr const char* ProductFile = "product.json";
constexpr const char* GroupFile = "group.json";
constexpr const char* ServerListFile = "/server_list.json";  // the last three in the group's folder
constexpr const char* NoticeFile = "/notice.json";
constexpr const char* DebugFile = "/debug.json";

// So that nobody on the way answers with an old copy. The minutes stand where one expects the month, too.
std::string FreshCopy() { return "?v=" + ToText(WallClock::Local(), "yyyymmddhhmmss"); }

// Until the player presses OK.
Wait ShowFailure(const std::string& text, std::function<void()> answered = {}) {
    const auto retry = std::make_shared<bool>(false);
    ResourceUpdateModule::GetInst()->PausePlayLoadingImage();
    const auto onRetry = [retry, answered = std::move(answered)] {
        if (answered)
            answered();
        *retry = true;
    };
    UI_MessageBox_Manager::Tell(text, {nullptr, onRetry});
    return Until([retry] { return *retry; });
}

std::string BootText(int message) { return StringConst::GetText(message).value_or(""); }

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

Routine LaunchManager::Connect() {
    IsGetGroupOk = false;
    NoticeMgr::Instance().CloseNoticeUI();  // it spoke of what was found the last time
    dataPath = Util::DataPath();
    downloader = std::make_shared<HttpDownloader>(Split(Client::FileServerUrl(), ';'));
    Client::AnsweringFileServer = downloader->BaseUrl();
    co_await WaitForNetwork();

    co_await DownloadPackageConfig();
    if (!LocateChannel())
        co_return Log::Error("Failed to load package config!");

    co_await DownloadEnhancedPackageConfig();
    EnhancedPackageConfig products;
    if (!products.Load(PackageConfigFilePath()))
        co_return Log::Error("Failed to load package_config!");
    ProductConfig::hasSeverConfig = false;
    if (const auto* const product = products.FindProductPackage()) {
        co_await DownloadProductConfigAndWriteToFile(product->productUrl);
        if (!ProductConfig::Instance().Load(dataPath + ProductFile))
            co_return Log::Error("Failed to load product config!");
    }

    co_await DownloadGroupConfig();
    if (!LocateGroup())
        co_return;
    const std::string group = curGroup->group.value_or("");
    co_await DownloadGroupFiles(group);
    IsGetGroupOk = LoadGroupFiles(group);
}

Routine LaunchManager::WaitForNetwork() {
    while (!Device::IsReachable())
        co_await ShowFailure(BootText(BootTextId::NoNetwork), [] { ResourceUpdateModule::GetInst()->StartPlayLoadingImage(false); });
}

// --- Fetching ---

Routine LaunchManager::DownloadPackageConfig() { co_await DownloadAndWriteToFile(PackageFile); }
Routine LaunchManager::DownloadEnhancedPackageConfig() { co_await DownloadAndWriteToFile(PackageConfigFile); }
Routine LaunchManager::DownloadGroupConfig() { co_await DownloadAndWriteToFile(GroupFile); }

Routine LaunchManager::DownloadGroupFiles(std::string group) {
    for (const char* const file : {ServerListFile, NoticeFile, DebugFile})
        co_await DownloadAndWriteToFile(group + file);
}

Routine LaunchManager::DownloadAndWriteToFile(std::string file) {
    while (true) {
        co_await downloader->Download(file + FreshCopy());
        const std::string error = WriteToFile(file, *downloader);
        if (error.empty())
            break;
        Log::Warning("[DownloadAndWriteToFile]" + error);
        co_await ShowFailure(BootText(BootTextId::ServerListFailed));
    }
    Client::AnsweringFileServer = downloader->BaseUrl();
}

Routine LaunchManager::DownloadProductConfigAndWriteToFile(std::string productUrl) {
    if (!Util::IsAbsoluteHttpPath(productUrl))
        productUrl = Client::AnsweringFileServer + productUrl;
    const auto download = std::make_shared<HttpDownloader>(std::vector{productUrl});
    while (true) {
        co_await download->Download(FreshCopy());
        const std::string error = WriteToFile(ProductFile, *download);
        if (error.empty())
            break;
        Log::Error("[DownloadProductConfigAndWriteToFile]" + error);
        co_await ShowFailure(Format(BootText(BootTextId::LoadFailed), "ProductConfig"));
    }
}

// What went wrong with the download or with storing it; empty when nothing did.
std::string LaunchManager::WriteToFile(const std::string& file, const HttpDownloader& download) const try {
    if (download.error().empty()) {
        const std::string path = Files::Below(dataPath, file);
        Files::MakeFolder(Files::FolderOf(path));
        Files::Write(path, *download.bytes());
    }
    return download.error();
} catch (const FileError& error) {
    return error.what();
}

// --- Reading ---

bool LaunchManager::LocateChannel() const {
    PackageConfig packages;
    if (!packages.Load(dataPath + PackageFile))
        return false;
    const PackageConfig::Group* const package = packages.FindPackage(Device::Profile().ApplicationId);
    Client::ChannelToLocateGroup = static_cast<int>(Client::ChannelToGetGoodsId() + std::int64_t(package ? package->id : 0));
    return true;
}

bool LaunchManager::LocateGroup() {
    GroupConfig groups;
    if (!groups.Load(dataPath + GroupFile)) {
        Log::Error("Failed to load group config!");
        return false;
    }
    const auto tell = [](std::string_view pattern) {
        return Format(pattern, Client::FileServerUrl(), Client::Version, Client::ChannelToLocateGroup);
    };
    DebugLog::Log(tell("FindGroup:Url[{0}],Version[{1}],Channel[{2}]"));
    const GroupConfig::Group* const group = groups.FindGroup(Client::Version, Client::ChannelToLocateGroup);
    curGroup = group ? std::optional(*group) : std::nullopt;
    if (!curGroup) {
        UI_MessageBox_Manager::Tell(tell(BootText(BootTextId::VersionOrChannelNotFound)));
        Log::Error(tell("Failed to location group! Url[{0}],Client.version[{1}],Channel[{2}]"));
        return false;
    }
    if (Files::LeadsOut(curGroup->group.value_or(""))) {
        Log::Error("The folder of the group leads out of the client's own: " + *curGroup->group);
        return false;
    }
    return true;
}

bool LaunchManager::LoadGroupFiles(const std::string& group) {
    const std::string folder = dataPath + group;
    if (!ServerListConfig::Instance().Load(folder + ServerListFile))
        Log::Error("Failed to load serverlist config!");
    else if (!NoticeMgr::Instance().Load(folder + NoticeFile))
        DebugLog::LogError("Failed to load server notice list config!");
    else if (!DebugConfig::Instance().Load(folder + DebugFile))
        DebugLog::LogError("Failed to load server debug config!");
    else
        return true;
    return false;
}
