// Single downloads: stores packs that have arrived, and asks the player to try again when a download has failed.
#include "client/boot/update/BundleLoadManager.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/boot/DiskSpace.h"
#include "client/boot/update/BundleDownloadTask.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/StringConst.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/frame/Clock.h"
#include "engine/log/ScriptError.h"

#include <chrono>

namespace {

// When more bytes than this have arrived, another thread checks and writes them.
constexpr std::size_t StoredWithinAFrame = 256 * 1024;

}  // namespace

void BundleLoadManager::SetSourceAssetBundleURL(std::string_view address) {
    s_BaseDownloadingURL = (address.starts_with('/') ? "file://" : "") + std::string(address) + (address.ends_with('/') ? "" : "/") +
                           AssetBundleModule::PlatformName() + "/";
}

void BundleLoadManager::DownLoadAssetBundle(const std::string& packName, const AssetBundleLoadCallBack& callback) {
    if (const auto known = downloads.find(packName); known != downloads.end())
        return known->second->AddCallBack({}, callback);
    const DownloadCallBack load(AssetBundleModule::GetInst().Get(), &AssetBundleModule::LoadAssetBundleAsync);
    downloads.try_emplace(packName, std::make_shared<BundleDownloadTask>(packName, load, callback));
}

float BundleLoadManager::GetDownLoadFileInfo(std::string_view packName) const {
    const auto task = downloads.find(packName);
    return task == downloads.end() ? 0 : task->second->GetProgress();
}

void BundleLoadManager::DropDownloads() {
    m_Storing = {};  // waits for the thread: it mustn't overwrite what is downloaded next
    m_BeingStored.clear();
    for (const auto& [name, task] : std::exchange(downloads, {}))
        task->Clear();
    downloadFailed = m_BeginsAnew = false;
    m_DiskFullText.reset();
}

void BundleLoadManager::OnFrame() {
    if (downloadFailed && m_BeginsAnew && std::exchange(m_MayBeginAnewUnasked, false))
        return Retry();
    if (downloadFailed)
        return AskToRetry();
    if (!IsStored())
        return;
    FinishDownloads();
    if (downloadFailed)
        return;
    std::size_t bytes = 0;
    for (const auto& [name, task] : downloads)
        if (task->IsDone()) {
            m_BeingStored.push_back(task);
            bytes += task->Size();
        }
    const auto store = [tasks = m_BeingStored] {
        for (const auto& task : tasks)
            task->Store();
    };
    if (bytes > StoredWithinAFrame) {
        m_Storing = std::async(store);  // if no thread is free, this runs in FinishDownloads
    } else {
        store();
        FinishDownloads();
    }
}

// With a fixed frame time, always true: FinishDownloads then waits for the thread, so that every run takes the same number of frames.
bool BundleLoadManager::IsStored() const {
    return !m_Storing.valid() || Clock::FixedFrameTime() > 0 || m_Storing.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
}

void BundleLoadManager::FinishDownloads() {
    if (m_Storing.valid())
        m_Storing.get();
    for (const auto& task : std::exchange(m_BeingStored, {}))
        Attempt([&] {
            if (task->OnFinish()) {
                downloads.erase(task->name);
            } else {
                downloadFailed = true;
                m_BeginsAnew |= task->IsRefused();
                if (task->IsNotStored())
                    m_DiskFullText = DiskSpace::TextIfShort();
            }
        });
}

// Never ends: BeginAnew stops this routine and begins another one.
Routine BundleLoadManager::AskToBeginAnew() {
    downloadFailed = m_BeginsAnew = true;
    co_await Until([] { return false; });
}

// Called in each frame until the player answers. While a message box with this text is open, Tell doesn't open another one.
void BundleLoadManager::AskToRetry() {
    if (const Ref update = ResourceUpdateModule::GetInst())
        update->PausePlayLoadingImage();
    UI_MessageBox_Manager::Tell(
        m_DiskFullText.value_or(StringConst::GetText(BootTextId::UpdateRetryAsk).value_or("")), {this, &BundleLoadManager::RetryDownloads});
}

void BundleLoadManager::RetryDownloads() {
    if (!downloadFailed)
        return;  // the update has begun anew since: its tasks may be in use by another thread
    if (const Ref update = ResourceUpdateModule::GetInst())
        update->StartPlayLoadingImage(false);
    Retry();
}

void BundleLoadManager::Retry() {
    downloadFailed = false;
    m_DiskFullText.reset();
    if (std::exchange(m_BeginsAnew, false))
        return BeginAnew();
    for (const auto& [name, task] : downloads)
        task->Retry();
}
