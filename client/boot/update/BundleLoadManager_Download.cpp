// The download of changed packs, and what the update screen says of it.
#include "client/boot/update/BundleLoadManager.h"

#include "client/assets/packs/LoadedAB.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/StringConst.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

namespace {

constexpr float KiB = 1024, MiB = 1024 * 1024;
constexpr std::int64_t SmallSize = 256 * 1024;
// By their listed sizes, 60 packs of at most 256 KiB come to no more than 15 MiB.
constexpr std::ptrdiff_t MostSmallOnes = 60;  // all stay in memory until they are stored

// 0 for a pack that the file list doesn't name.
std::int64_t ListedSize(const std::string& packName) {
    const auto& sizes = ResourceUpdateModule::GetInst()->ABNameAndFileSizeList();
    const auto listed = sizes.find(packName);
    return listed == sizes.end() ? 0 : listed->second;
}

std::string SpeedText(float bytesPerSecond) {
    // The limits themselves belong to the smaller unit: 1024 bytes per second still reads as B/s,
    // while 1536 gives 1.50 K/s.
    if (bytesPerSecond > MiB)
        return Format("{0:0.00} M/s", bytesPerSecond / MiB);
    if (bytesPerSecond > KiB)
        return Format("{0:0.00} K/s", bytesPerSecond / KiB);
    return Format("{0:0} B/s", bytesPerSecond);
}

}  // namespace

void BundleLoadManager::ResetDownload() {
    DropDownloads();
    m_LastSpeedTime = 0;
    m_FinishedBytes = m_IntervalFinishedBytes = m_ShownLoadedBytes = m_IntervalPartialBytes = 0;
    m_PartialBytes.clear();
    m_LoadedProcess = 0;
    // Has to go together with the tasks dropped above: CountDownloads takes a listed name without
    // a task for a pack that has arrived.
    m_DownloadingList.clear();
    m_IsDownloading = false;
}

Routine BundleLoadManager::DownloadPatchABFiles() {
    ResetDownload();
    // A copy, because this routine is suspended over many frames while it walks through the names.
    const std::vector<std::string> names = ResourceUpdateModule::GetInst()->PatchABFileDiffList();
    for (const std::string& name : names) {
        if (!CanStartDownload(name))
            co_await Until([&] { return CanStartDownload(name); });
        DownLoadAssetBundle(name, {this, &BundleLoadManager::OnPatchABLoaded});
        m_DownloadingList.push_back(name);
    }
    // CountDownloads empties the list, frame by frame. A failed download keeps its task and so its
    // name, which holds this wait until a retry succeeds or the routine is stopped.
    co_await Until([this] { return m_DownloadingList.empty(); });
}

// Many small packs arrive within a frame. So more than m_MaxDownloadNum of them are begun, and wait for their turn in HttpDownloader:
// else the next ones would only begin in the next frame.
bool BundleLoadManager::CanStartDownload(const std::string& packName) const {
    const std::ptrdiff_t underWay = std::ssize(downloads);
    // With ten under way, a pack of 200 KiB still begins, but one of 300 KiB waits until fewer
    // than ten are left. An unlisted pack has size 0 and passes as small.
    return underWay < m_MaxDownloadNum || (underWay < MostSmallOnes && ListedSize(packName) <= SmallSize);
}

void BundleLoadManager::OnPatchABLoaded(LoadedAB* pack) {
    if (pack)
        DebugLog::LogFormat("LoadedAB ABName:{0},{1}", pack->name, Clock::RealTime());
}

void BundleLoadManager::OnLateFrame() {
    UpdateDownloadProgress();
    ResourceUpdateModule::WriteVerifyListWhenDue();
}

void BundleLoadManager::UpdateDownloadProgress() {
    const Ref update = ResourceUpdateModule::GetInst();
    if (!update)
        return;
    const float now = Clock::RealTime(), elapsed = now - m_LastSpeedTime;
    const bool isDue = elapsed > 1;
    if (isDue)
        m_LastSpeedTime = now;

    // Counted in each frame, not only when the text is due, so that DownloadPatchABFiles goes on
    // soon after the last pack is stored.
    const std::int64_t running = CountDownloads(*update);
    // The sum is negative when progress has fallen back, as from 3 MiB to 0. The text is then
    // refreshed at once, with the sum raised to 0 to keep the speed from being negative.
    if (!((m_IsDownloading && isDue) || m_IntervalPartialBytes < 0))
        return;
    m_IntervalPartialBytes = std::max<std::int64_t>(m_IntervalPartialBytes, 0);
    const std::string speed = SpeedText(static_cast<float>(m_IntervalPartialBytes + m_IntervalFinishedBytes) / elapsed);
    const std::int64_t total = update->NeedDownLoadAllSize(), loaded = m_FinishedBytes + running;
    // The shown amount never falls until ResetDownload: after 6 of 10 MiB, a drop to 4 still shows
    // 6.
    if (loaded > m_ShownLoadedBytes && loaded <= total)
        m_ShownLoadedBytes = loaded;
    // With nothing to download, the progress is 1, which also avoids a division by zero.
    m_LoadedProcess = total > 0 ? static_cast<float>(m_ShownLoadedBytes) / static_cast<float>(total) : 1;
    const std::string size = Format("{0:0.00}M/{1:0.00}M", static_cast<float>(m_ShownLoadedBytes) / MiB, static_cast<float>(total) / MiB);
    update->SetUIText(Format(StringConst::GetText(BootTextId::UpdatingConfig).value_or(""), size), speed, "");
    if (m_DownloadingList.empty() || m_LoadedProcess >= 1) {
        m_IsDownloading = false;
        update->SetUIText(StringConst::GetText(BootTextId::LoadingResources).value_or(""), "", "");
    }
    m_IntervalFinishedBytes = m_IntervalPartialBytes = 0;
}

// Takes packs that have arrived off m_DownloadingList. Returns how many bytes of the others have arrived.
std::int64_t BundleLoadManager::CountDownloads(ResourceUpdateModule& update) {
    std::int64_t running = 0;
    // The flag outlasts the list, so that one more refresh follows the last pack and shows the
    // closing text.
    m_IsDownloading |= !m_DownloadingList.empty();
    for (std::size_t i = 0; i < m_DownloadingList.size();) {
        const std::string name = m_DownloadingList[i];
        const std::int64_t size = ListedSize(name);
        // FinishDownloads removes a task only after its pack was stored, so just stored packs
        // enter the list of downloads.
        if (IsInDownLoadList(name)) {
            update.AddToFileTxtVerify(name);
            m_FinishedBytes += size;
            // A pack seen partly loaded has already added bytes to the interval; its full size
            // would count them twice. One that arrived between two counts adds its whole size.
            if (!m_PartialBytes.erase(name))
                m_IntervalFinishedBytes += size;
            m_DownloadingList.erase(m_DownloadingList.begin() + static_cast<std::ptrdiff_t>(i));
            continue;
        }
        const auto partial = static_cast<std::int64_t>(GetDownLoadFileInfo(name) * static_cast<float>(size));
        running += partial;
        std::int64_t& before = m_PartialBytes[name];
        // Adds only the change since the last count: from 1 MiB to 1.5 MiB is 0.5 MiB. A new entry
        // starts at 0.
        m_IntervalPartialBytes += partial - before;
        before = partial;
        ++i;
    }
    return running;
}
