#pragma once

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/packs/LoadedAB.h"
#include "engine/frame/Routine.h"

#include <functional>
#include <memory>
#include <string>

class HttpDownloader;

// Loads the manifest's pack, once it has been downloaded and stored. Isn't called for other packs: they are loaded later.
using DownloadCallBack =
    CallbackChain<const std::string& /*packName*/, const std::string& /*referrer*/, LoadedABType, const AssetBundleLoadCallBack&>;

// The download of one pack from the patch server. BundleLoadManager checks it every frame.
class BundleDownloadTask {
public:
    BundleDownloadTask(std::string packName, DownloadCallBack downloaded, AssetBundleLoadCallBack loaded);

    const std::string name;

    bool IsDone() const;        // the pack has arrived, or all tries have failed
    float GetProgress() const;  // 0..1, of the present try
    std::size_t Size() const;   // in bytes; 0 when it has failed
    // Compares the pack that has arrived with the file list, and writes it to the disk; the manifest's pack is left to OnFinish. May
    // run on any thread, while no other one uses the task.
    void Store();
    // Call after Store. Returns false when the pack didn't arrive, differs from the file list or couldn't be stored.
    bool OnFinish();
    bool IsRefused() const { return m_IsRefused; }  // the pack differs from the file list: only a new list can help
    bool IsNotStored() const { return m_IsNotStored; }
    void Retry();  // starts the download again if it has failed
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
    const bool m_IsManifest;  // whether this is the manifest's pack, the only one that is loaded as soon as it is stored
    RoutineHandle m_Download;
    std::string m_ListedDigest;
    AssetBundleMD5 m_Pack;  // with the size and digest that were measured
    bool m_IsRefused = false;    // arrived, but with wrong bytes
    bool m_IsNotStored = false;  // the disk is full, or the like
};
