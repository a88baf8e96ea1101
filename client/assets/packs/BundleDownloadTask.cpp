#include "client/assets/packs/BundleDownloadTask.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/boot/update/HttpDownloader.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "engine/base/Files.h"
#include "engine/log/Log.h"

BundleDownloadTask::BundleDownloadTask(std::string packName, DownloadCallBack downloaded, AssetBundleLoadCallBack loaded)
    : baseUrl(AssetBundleModule::BaseDownloadingURL()), name(std::move(packName)), downloadCallBack(std::move(downloaded)),
      loadCallBack(std::move(loaded)) {
    Start();
}

void BundleDownloadTask::Start() {
    AssetBundleModule& packs = *AssetBundleModule::GetInst();
    packs.StopRoutine(m_Download);  // it may wait for its next try
    m_IsRefused = m_IsNotStored = false;
    downloader = std::make_shared<HttpDownloader>(std::vector{baseUrl});
    m_Download = packs.StartRoutine(downloader->Download(name));
}

bool BundleDownloadTask::IsDone() const { return downloader->isDone(); }
float BundleDownloadTask::GetProgress() const { return downloader->progress(); }

bool BundleDownloadTask::OnFinish() try {
    if (HasFailed())
        return false;
    const std::string& bytes = *downloader->bytes();
    if (!ResourceUpdateModule::IsListedContent(name, bytes)) {
        Log::Warning("the pack " + name + " that came from the server is not the one of the file list");
        m_IsRefused = true;
        return false;
    }
    if (name != AssetBundleModule::PlatformName()) {
        ResourceUpdateModule::SaveBytesToFile(name, bytes);
        return true;
    }
    const std::string stored = ResourceUpdateModule::SaveNetAssetBundleManifestToCache(bytes);
    if (stored.empty()) {
        m_IsRefused = true;
        return false;
    }
    downloadCallBack(stored, "", LoadedABType::RESIDENT, loadCallBack);
    return true;
} catch (const FileError& error) {
    Log::Error(error.what());
    m_IsNotStored = true;
    return false;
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

void BundleDownloadTask::Clear() { downloader = nullptr; }
