#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"
#include "engine/frame/Routine.h"

#include <functional>
#include <memory>
#include <string>

class HttpDownloader;

// What to do with a pack that has been downloaded and stored, and that somebody waits for.
using DownloadCallBack = CallbackChain<const std::string& /*packName*/, const std::string& /*referrer*/, LoadedABType,
                                       const AssetBundleLoadCallBack&>;

// One pack on its way from the file server. The pack module asks it every frame.
class BundleDownloadTask {
public:
    BundleDownloadTask(std::string packName, DownloadCallBack downloaded, AssetBundleLoadCallBack loaded);

    bool IsDone() const;
    float GetProgress() const;  // of the present try
    // Stores the pack. False when it didn't arrive, or isn't what the file list says.
    bool OnFinish();
    bool IsRefused() const { return m_IsRefused; }  // the latter: only a new list can help
    void Retry();  // only after a failure
    void AddCallBack(const DownloadCallBack& downloaded, const AssetBundleLoadCallBack& loaded);
    void Clear();

private:
    void Start();
    bool HasFailed() const;

    std::shared_ptr<HttpDownloader> downloader;
    const std::string baseUrl;
    const std::string name;
    DownloadCallBack downloadCallBack;
    AssetBundleLoadCallBack loadCallBack;
    RoutineHandle m_Download;
    bool m_IsRefused = false;    // arrived, but with wrong bytes
    bool m_IsNotStored = false;  // the disk is full, or the like
};
