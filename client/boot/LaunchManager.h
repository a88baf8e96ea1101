#pragma once

#include "client/boot/update/HttpDownloader.h"
#include "client/config/GroupConfig.h"
#include "engine/frame/Routine.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

// The way to the game's servers at start: which group of servers this build belongs to, what the file server says of it, and
// whether the client is patched or has to be replaced. Nothing here starts a routine; whoever asks runs it.
class LaunchManager : public std::enable_shared_from_this<LaunchManager> {
public:
    using WebRespFinish = std::function<void()>;
    using WebRespFinishWithParam = std::function<void(bool)>;

    static LaunchManager& Instance();

    // Fetches and reads, in this order, package.json, package_config.json, product.json, group.json and the three files of
    // this build's group, and sets IsGetGroupOk. When one doesn't come, or says nothing that this client can use, the player
    // reads so, and begins anew from there.
    Routine Connect();
    bool IsGetGroupOk = false;

    // Patches the client, or tells the player to get a new one; then it never ends. It ends at once while the servers are
    // closed: the player is told, and can begin anew from there.
    Routine Download();
    bool IsShowCloseServerNotice() const { return m_IsShowCloseServerNotice; }

    // Whether the file server knows this application, for Client::OnlineState; and whether it lists a function as switched on.
    Routine CheckAppState(WebRespFinish onfinish);
    Routine CheckFunctionState(std::string _sFucName, WebRespFinishWithParam onfinish);

    std::string PackageConfigFilePath() const;
    std::string DebugFilePath() const;  // throws MissingReference before a group is known

private:
    LaunchManager() = default;

    Routine WaitForNetwork();
    Routine DownloadPackageConfig();
    Routine DownloadEnhancedPackageConfig();
    Routine DownloadGroupConfig();
    Routine DownloadAndWriteToFile(std::string file, HttpDownloader::Acceptance accept);
    Routine DownloadProductConfigAndWriteToFile(std::string productUrl);
    Routine DownloadGroupFiles(std::string group);
    std::string WriteToFile(const std::string& file, const HttpDownloader& download) const;

    void LocateChannel() const;
    bool LocateGroup();
    bool LoadGroupFiles(const std::string& group);

    Routine DownloadPatchFiles(std::string group, bool isDownLoadClientVersionFile);
    Routine ShowForceUpdate(std::string url);
    std::string UrlOfNewClient() const;
    static void SetPatchUrl(const std::string& group);
    bool TryShowCloseServerNotice();

    std::string dataPath;
    std::optional<GroupConfig::Group> curGroup;
    std::shared_ptr<HttpDownloader> downloader;
    bool m_IsShowCloseServerNotice = false;
};
