#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class BundleDownloadTask;
class ResourceUpdateModule;
template <class T> class Class;

// Gets the game's packs ready at the start: downloads those that have changed, at most ten at once, and opens those that scripts and
// native code read from at any time.
class BundleLoadManager final : public Behaviour {
public:
    static BundleLoadManager* GetInst(SceneObject* host = nullptr);

    // Updates the packs and loads those that the game needs from the beginning, unless that was done already. Ends when they are
    // loaded, however often the update has to begin anew.
    Routine LoadResource();
    static bool IsBundleInitOk() { return m_IsBundleInitOk; }  // the packs are loaded, and the update is finished
    // Loads the packs that scripts and native code read from at any time. When one can't be opened, the update begins anew; the player
    // is asked first, except the first time.
    Routine PreloadOnStart();
    static const std::string& BaseDownloadingURL() { return s_BaseDownloadingURL; }  // ends with "/"

    // --- Progress, for the update screen ---

    static float LoadedProcess() { return m_LoadedProcess; }  // 0..1
    void ResetDownload();

    void OnFrame() override;
    void OnLateFrame() override;

private:
    static const Class<BundleLoadManager> s_Class;

    void BeginLoading();
    void BeginAnew();
    Routine LoadAll();
    Routine DownloadManifest();
    Routine Preload(std::string packName);
    Routine PreloadLuaBundles();
    Routine PreloadConfigBundles();

    Routine DownloadPatchABFiles();
    bool CanStartDownload(const std::string& packName) const;
    void OnPatchABLoaded(LoadedAB* pack);
    void UpdateDownloadProgress();
    std::int64_t CountDownloads(ResourceUpdateModule& update);

    static void SetSourceAssetBundleURL(std::string_view address);
    void DownLoadAssetBundle(const std::string& packName, const AssetBundleLoadCallBack& callback);
    // In spite of its name: true when the pack is NOT in `downloads`.
    bool IsInDownLoadList(std::string_view packName) const { return !downloads.contains(packName); }
    float GetDownLoadFileInfo(std::string_view packName) const;  // 0..1
    void DropDownloads();
    bool IsStored() const;
    void FinishDownloads();
    void AskToRetry();
    Routine AskToBeginAnew();
    void RetryDownloads();
    void Retry();

    static inline Ref<BundleLoadManager> m_Instance;
    static inline bool m_IsLoaded = false, m_IsBundleInitOk = false;
    static inline float m_LoadedProcess = 0;
    static inline std::string s_BaseDownloadingURL;

    OrderedMap<std::string, std::shared_ptr<BundleDownloadTask>> downloads;  // those under way, until they are stored
    std::vector<std::shared_ptr<BundleDownloadTask>> m_BeingStored;
    std::future<void> m_Storing;
    bool downloadFailed = false;  // a download has failed or a pack can't be opened, and no new try has begun yet
    bool m_BeginsAnew = false;    // a retry begins the whole update anew, not only the failed downloads
    bool m_MayBeginAnewUnasked = true;  // the update may begin anew without asking the player: once, until all is loaded
    std::optional<std::string> m_DiskFullText;  // the message for the player when the disk is full

    int m_MaxDownloadNum = 10;
    std::vector<std::string> m_DownloadingList;  // names of packs
    float m_LastSpeedTime = 0;
    std::int64_t m_FinishedBytes = 0;
    std::int64_t m_IntervalFinishedBytes = 0;
    std::int64_t m_ShownLoadedBytes = 0;
    std::int64_t m_IntervalPartialBytes = 0;
    OrderedMap<std::string, std::int64_t> m_PartialBytes;
    bool m_IsDownloading = false;
};
