#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

// Numbers of the texts in StringConst.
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

// The client's built-in texts, for the time before others are downloaded.
class StringConst {
public:
    // Returns a text as a pattern for Format, in the current language, or in English if there is no translation.
    // Nothing when no text has the number.
    static std::optional<std::string> GetText(int id);
    // Returns nothing: the game has no list of language types.
    static std::shared_ptr<std::vector<std::string>> CSLanguageTypeList() { return nullptr; }
};
