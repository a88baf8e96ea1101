#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

// Numbers of the messages.
namespace BootTextId {

enum : int {
    VersionOrChannelNotFound = 101,
    NoNetwork = 102,
    ServerListFailed = 103,
    Connecting = 104,
    LoadFailed = 105,
    Confirm = 106,
    Cancel = 107,
    UpdateRetryAsk = 108,
    ClearCache = 109,
    ClearCacheAsk = 110,
    DownloadFailed = 111,
    DiskFull = 120,
    UpdatingResources = 201,
    UpdatingConfig = 202,
    BuildingCache = 203,
    FetchingDiffList = 204,
    LoadingResources = 205,
    Unzipping = 206,
    LoadingData = 207,
    ReinstallClient = 208,
    FacebookLink = 209,
    OtherDownloads = 210,
    PatchSizeWifi = 301,
    ForceUpdateTitle = 302,
    ClientTooOld = 303,
    GoUpdate = 304,
};

}  // namespace BootTextId

// What the client says before it has any downloaded text.
class StringConst {
public:
    // A pattern in the current language, or in English when there is none in that. Nothing when no message has the number.
    static std::optional<std::string> GetText(int id);
    // Always nothing: the game has no such list.
    static std::shared_ptr<std::vector<std::string>> CSLanguageTypeList() { return nullptr; }
};
