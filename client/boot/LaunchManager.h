#pragma once

#include "client/config/GroupConfig.h"
#include "client/net/HttpDownloader.h"
#include "engine/frame/Routine.h"
#include "engine/script/Callback.h"

#include <memory>
#include <optional>
#include <string>

// Leads the client from the logo to the login screen. It starts no routines itself: ResourceUpdateModule runs Start, and the callers of
// the other functions run these.
class LaunchManager : public std::enable_shared_from_this<LaunchManager> {
public:
    using WebRespFinish = Callback<void()>;
    using WebRespFinishWithParam = Callback<void(bool)>;

    static LaunchManager& Instance();

    // The whole way from the logo to the login screen. If a step fails, it is tried again, or everything begins anew, usually after a
    // message that tells the player why.
    Routine Start();

    // CheckAppState sets Client::OnlineState: whether the file server answers and knows this application. CheckFunctionState calls
    // back with true if the file server says that a function is switched on.
    Routine CheckAppState(WebRespFinish onfinish);
    Routine CheckFunctionState(std::string _sFucName, WebRespFinishWithParam onfinish);

    std::string PackageConfigFilePath() const;
    std::string DebugFilePath() const;  // throws MissingReference until a server group is chosen from group.json

private:
    LaunchManager() = default;

    // Fetches and reads, in this order, package.json, package_config.json, the table of goods that package_config.json may name,
    // group.json and the three files of this build's group.
    Routine Connect();
    Routine WaitForNetwork();
    Routine DownloadPackageConfig();
    Routine DownloadEnhancedPackageConfig();
    Routine DownloadGroupConfig();
    Routine DownloadAndWriteToFile(std::string file, HttpDownloader::Acceptance accept);
    Routine DownloadProductConfigAndWriteToFile(std::string productUrl);
    Routine DownloadGroupFiles(std::string group);
    std::string WriteToFile(const std::string& file, const HttpDownloader& download) const;

    void LocateChannel() const;
    Routine LocateGroup();
    Routine LoadGroupFiles(std::string group);

    // Updates the game's packs if necessary, and loads them.
    Routine Download();
    Routine ShowForceUpdate(std::string url);
    std::string UrlOfNewClient() const;
    static void SetPatchUrl(const std::string& group);
    static bool TryShowCloseServerNotice();

    std::string dataPath;
    std::optional<GroupConfig::Group> curGroup;
    std::shared_ptr<HttpDownloader> downloader;
};
