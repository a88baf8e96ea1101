/*
 * Fetches a pack, compares its MD5 with the file list and stores it. The caller waits for IsDone,
 * then calls Store and then OnFinish. Store may run on another thread, so the report to
 * ResourceUpdateModule and the manifest's callback are left to OnFinish. Errors of all stages meet
 * in HasFailed, and Retry goes back to Start, which clears them.
 */
#include "client/boot/update/BundleDownloadTask.h"

#include "client/assets/MD5Job.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/net/HttpDownloader.h"
#include "engine/base/Files.h"
#include "engine/log/Log.h"
#include "engine/web/HttpText.h"

// m_IsManifest is taken from the member name, since packName has been moved from. This relies on
// name being declared before it.
BundleDownloadTask::BundleDownloadTask(std::string packName, DownloadCallBack downloaded, AssetBundleLoadCallBack loaded)
    : name(std::move(packName)),
      baseUrl(BundleLoadManager::BaseDownloadingURL()),
      downloadCallBack(std::move(downloaded)),
      loadCallBack(std::move(loaded)),
      m_IsManifest(name == AssetBundleModule::PlatformName()) {
    m_Pack.name = name;
    Start();
}

void BundleDownloadTask::Start() {
    BundleLoadManager& manager = *BundleLoadManager::GetInst();
    manager.StopRoutine(m_Download);  // a download that has failed may still wait for its next try
    m_IsRefused = m_IsNotStored = false;
    // Copied now, so that Store doesn't have to ask for the list from another thread.
    m_ListedDigest = ResourceUpdateModule::ListedDigest(name);
    downloader = std::make_shared<HttpDownloader>(std::vector{baseUrl});
    downloader->TakeTurns();
    m_Download = manager.StartRoutine(downloader->Download(HttpText::Escape(name, "-._/")));  // else "?" in a name would begin a query
}

bool BundleDownloadTask::IsDone() const { return downloader->isDone(); }
float BundleDownloadTask::GetProgress() const { return downloader->progress(); }

std::size_t BundleDownloadTask::Size() const { return downloader->error().empty() ? downloader->bytes()->size() : 0; }

void BundleDownloadTask::Store() try {
    if (HasFailed() || m_IsManifest)
        return;
    const std::string& bytes = *downloader->bytes();
    m_Pack.size = std::ssize(bytes);
    m_Pack.MD5 = MD5Job::Md5Sum(bytes);
    // A pack without a listed digest isn't compared. A refused pack isn't written.
    m_IsRefused = !m_ListedDigest.empty() && m_Pack.MD5 != m_ListedDigest;
    if (!m_IsRefused)
        ResourceUpdateModule::SaveBytesToFile(name, bytes);
} catch (const FileError& error) {
    Log::Error(error.what());
    m_IsNotStored = true;
}

// An empty result means refused, an exception means not stored. The callback runs outside the try,
// so its own errors aren't taken for a storage failure.
void BundleDownloadTask::StoreManifest() {
    std::string stored;
    try {
        stored = ResourceUpdateModule::SaveNetAssetBundleManifestToCache(*downloader->bytes());
        m_IsRefused = stored.empty();
    } catch (const FileError& error) {
        Log::Error(error.what());
        m_IsNotStored = true;
    }
    if (!HasFailed())
        downloadCallBack(stored, "", LoadedABType::RESIDENT, loadCallBack);
}

bool BundleDownloadTask::OnFinish() {
    if (!HasFailed() && m_IsManifest) {
        StoreManifest();
    } else if (!HasFailed()) {
        ResourceUpdateModule::NoteDownload(m_Pack);
    }
    if (m_IsRefused)
        Log::Warning("The pack " + name + " that came from the server is not the one of the file list.");
    // Asked again because StoreManifest may have set a flag just now.
    return !HasFailed();
}

bool BundleDownloadTask::HasFailed() const { return m_IsRefused || m_IsNotStored || !downloader->error().empty(); }

void BundleDownloadTask::Retry() {
    if (HasFailed())
        Start();
}

void BundleDownloadTask::AddCallBack(const DownloadCallBack& downloaded, const AssetBundleLoadCallBack& loaded) {
    downloadCallBack += downloaded;
    loadCallBack += loaded;
}

// IsDone, GetProgress and Size use the downloader without a test, so don't call them after this.
void BundleDownloadTask::Clear() { downloader = nullptr; }
