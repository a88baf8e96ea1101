#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"
#include "engine/frame/Routine.h"

#include <functional>
#include <memory>
#include <string>

class HttpDownloader;

// What to do with a pack that has been downloaded and stored, and that somebody waits for.
using DownloadCallBack =
    CallbackChain<const std::string& /*packName*/, const std::string& /*referrer*/, LoadedABType, const AssetBundleLoadCallBack&>;

// One pack on its way from the file server. The manager asks it every frame.
class BundleDownloadTask {
public:
    BundleDownloadTask(std::string packName, DownloadCallBack downloaded, AssetBundleLoadCallBack loaded);

    const std::string name;

    bool IsDone() const;        // it came, or all tries have failed
    float GetProgress() const;  // of the present try
    std::size_t Size() const;   // of what came
    // What came is compared with the file list and written. On any thread, which has the task for itself meanwhile.
    void Store();
    // Then. False when it didn't come, isn't what the list says or can't be stored.
    bool OnFinish();
    bool IsRefused() const { return m_IsRefused; }  // the second: only a new list can help
    bool IsNotStored() const { return m_IsNotStored; }
    void Retry();  // only after a failure
    void AddCallBack(const DownloadCallBack& downloaded, const AssetBundleLoadCallBack& loaded);
    void Clear();

private:
    void Start();
    void StoreManifest();
    bool HasFailed() const;

    std::shared_ptr<HttpDownloader> downloader;
    const std::string baseUrl;
    DownloadCallBack downloadCallBack;
    AssetBundleLoadCallBack loadCallBack;
    const bool m_IsManifest;  // somebody waits for it
    RoutineHandle m_Download;
    std::string m_ListedDigest;
    AssetBundleMD5 m_Pack;  // as it came
    bool m_IsRefused = false;    // arrived, but with wrong bytes
    bool m_IsNotStored = false;  // the disk is full, or the like
};
