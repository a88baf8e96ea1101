// File lists: what the application brought, what the current version consists of, and what has been downloaded.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/PackPlaces.h"
#include "client/boot/DiskSpace.h"
#include "client/config/StringConst.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/AppConst.h"
#include "client/framework/DebugLog.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <tuple>

namespace {

constexpr int ListTriesUnasked = 6;
constexpr float SecondsToList = 3;  // from a change of the list of downloads until it is written
constexpr std::int64_t LargestPack = std::int64_t(1) << 32;  // limits the sizes in a hostile list, whose sum would overflow

// The list of downloads on its way to the disk.
struct {
    bool HasChanges = false;
    float ChangedAt = 0;  // when the oldest of these changes was made
    bool HasFailed = false;
    std::future<void> Writing;

    void Change() {
        if (!std::exchange(HasChanges, true))
            ChangedAt = Clock::RealTime();
    }
    bool IsUnderWay() const { return Writing.valid() && Writing.wait_for(std::chrono::seconds(0)) == std::future_status::timeout; }
    void End() try {
        if (Writing.valid())
            Writing.get();
    } catch (const std::exception& error) {
        Log::Error("The list of downloads can't be stored: " + std::string(error.what()));
        HasFailed = true;
    }
} s_VerifyFile;

}  // namespace

std::string ResourceUpdateModule::FilesTextNamePath() { return m_PlatformName + "/" + AppConst::FilesSizeName; }
std::string ResourceUpdateModule::FilesTextMD5NamePath() { return m_PlatformName + "/" + AppConst::FilesMD5Name; }
std::string ResourceUpdateModule::FilesTextVerifyNamePath() { return m_PlatformName + "/" + AppConst::FilesTextVerifyName; }

// --- Reading ---

// Nothing for an empty file. Throws for one that can't be read as a list.
std::optional<ResourceUpdateModule::FileList> ResourceUpdateModule::ReadList(std::string_view text) {
    const auto list = text.empty() ? std::nullopt : JsonManager::Deserialize<FileList>(text);
    if (!list)
        return std::nullopt;
    FileList packs;
    for (const auto& [name, file] : *list)
        if (Files::LeadsOut(name))
            Log::Error("The file list names a pack outside of its folder: " + name);
        else
            packs.insert_or_assign(name, file).first->second.size = std::clamp<std::int64_t>(file.size, 0, LargestPack);
    return packs;
}

void ResourceUpdateModule::ParseFileList() {
    const auto list = ReadList(Files::ReadText(PackPlaces::DPath_Url + FilesTextNamePath()));
    m_ABNameMD5List.clear();
    m_ABNameAndSizeList.clear();
    if (list)
        for (const auto& [name, file] : *list) {
            m_ABNameMD5List.insert_or_assign(name, file.MD5);
            m_ABNameAndSizeList.insert_or_assign(name, file.size);
        }
}

void ResourceUpdateModule::LoadSPathFileList() try {
    if (auto list = ReadList(ReadPackaged(FilesTextNamePath())))
        m_SPathABMD5List = std::move(*list);
} catch (const std::exception& error) {
    Log::Error("The list of the installed packs can't be read: " + std::string(error.what()));
}

void ResourceUpdateModule::ReadFileListJsonVerify() try {
    FinishVerifyList();
    m_VerifyABMD5List.clear();
    m_SPathABMD5List.clear();
    LoadSPathFileList();
    const std::string path = PackPlaces::DPath_Url + FilesTextVerifyNamePath();
    if (Files::Exists(path))
        m_VerifyABMD5List = ReadList(Files::ReadText(path)).value_or(FileList());
} catch (const std::exception& error) {
    Log::Error("The list of downloads can't be read: " + std::string(error.what()));
}

// --- Checking and fetching the current list ---

// Whether the device has a file list, and it fits the stored digest.
bool ResourceUpdateModule::ReadFileTxtMD5AndCheck() {
    const std::string list = PackPlaces::DPath_Url + FilesTextNamePath(), digest = PackPlaces::DPath_Url + FilesTextMD5NamePath();
    if (!Files::Exists(list) || !Files::Exists(digest))
        return false;
    const std::string lines = Files::ReadText(digest);
    std::string expected = lines.substr(0, lines.find('\n'));
    expected.erase(expected.find_last_not_of(" \t\r") + 1);
    const std::string found = Util::md5file(list).first;
    DebugLog::LogFormat("ReadFileTxtMD5AndCheck:[{0}]----[{1}]", expected, found);
    return expected == found;
}

// Reads the file list if it fits its digest. One that can't be read is deleted, so that it is downloaded again.
bool ResourceUpdateModule::TryCheckFileTxt() try {
    m_CheckFileTxtMD5Ok = ReadFileTxtMD5AndCheck();
    if (m_CheckFileTxtMD5Ok)
        ParseFileList();
    return m_CheckFileTxtMD5Ok;
} catch (const std::exception& error) {
    Log::Error("the file list from the server can't be read: " + std::string(error.what()));
    Files::Delete(PackPlaces::DPath_Url + FilesTextNamePath());
    return m_CheckFileTxtMD5Ok = false;
}

Routine ResourceUpdateModule::DoDownloadFileTxt() {
    for (int tries = 1;; ++tries) {
        DebugLog::LogFormat("DoDownloadFileTxt>>>,url:{0}", m_Url);
        co_await DownloadAndWriteToFile(AppConst::FilesMD5Name);
        if (TryCheckFileTxt())
            co_return DebugLog::Log("TryCheckFileTxt Ok ,need not download filelist");
        DebugLog::Log("TryCheckFileTxt fail ,need download filelist");
        co_await DownloadAndWriteToFile(AppConst::FilesSizeName);
        if (TryCheckFileTxt())
            co_return;
        if (tries % ListTriesUnasked == 0)
            co_await AskToRetry(StringConst::GetText(BootTextId::DownloadFailed).value_or(""));
    }
}

// --- What has been downloaded ---

// Before the first update, the list of downloads is the list of what came with the application.
void ResourceUpdateModule::CopyFilsTextToFilesTextVerity() try {
    if (Files::Exists(PackPlaces::DPath_Url + FilesTextVerifyNamePath()))
        return;
    if (const std::string list = ReadPackaged(FilesTextNamePath()); !list.empty())
        SaveBytesToFile(AppConst::FilesTextVerifyName, list);
} catch (const FileError& error) {
    Log::Error(error.what());  // nothing has been downloaded yet, so the list isn't needed
}

void ResourceUpdateModule::AddToFileTxtVerify(const std::string& packName) {
    if (const auto measured = m_MeasuredPacks.find(packName); measured != m_MeasuredPacks.end()) {
        m_VerifyABMD5List[packName] = std::move(measured->second);
        m_MeasuredPacks.erase(packName);
    } else {
        const std::string file = s_DPathOfPlatformWithSlash + packName;
        if (!Files::Exists(file))
            return DebugLog::LogErrorFormat("AddToFileTxtVerify check file can't  find {0}", file);
        AssetBundleMD5& record = m_VerifyABMD5List[packName];
        record.name = packName;
        std::tie(record.MD5, record.size) = Util::md5file(file);
    }
    s_VerifyFile.Change();
}

void ResourceUpdateModule::ForgetPack(const std::string& packName) {
    if (Files::LeadsOut(packName))
        return;  // the name may come from a script or a table, which may be hostile
    const std::string file = s_DPathOfPlatformWithSlash + packName;
    if (std::ranges::find(PackPlaces::LoadFromSPathABFileList, packName) != PackPlaces::LoadFromSPathABFileList.end() &&
        m_SPathABMD5List.erase(packName) && Files::Exists(file))
        return;  // the damaged pack is the one that came with the application: a downloaded copy stays
    if (m_VerifyABMD5List.erase(packName)) {
        s_VerifyFile.Change();
        FinishVerifyList();  // before the file is deleted: the stored list mustn't name a pack that is gone
    }
    if (Files::Exists(file))  // a folder with this name is moved aside when the pack is written
        Files::Delete(file);
}

[[maybe_unused]] static const bool s_ForgetsPacks = (AssetBundleModule::ForgetPack = &ResourceUpdateModule::ForgetPack, true);

// Removes packs that are about to be overwritten from the list of downloads. If the program is killed meanwhile, the list mustn't
// describe old files where there are new or incomplete ones.
void ResourceUpdateModule::ForgetReplacedPacks() {
    for (const std::string& packName : m_PatchABFileDiffList)
        if (m_VerifyABMD5List.erase(packName))
            s_VerifyFile.Change();
}

void ResourceUpdateModule::FindUnlistedPacks() {
    m_UnlistedPacks.clear();
    for (const auto& [name, file] : m_VerifyABMD5List)
        if (name != m_PlatformName && !m_ABNameMD5List.contains(name) && Files::Exists(s_DPathOfPlatformWithSlash + name))
            m_UnlistedPacks.push_back(name);
}

void ResourceUpdateModule::DeleteUnlistedPacks() {
    for (const std::string& name : std::exchange(m_UnlistedPacks, {}))
        Attempt([&] {
            Files::Delete(s_DPathOfPlatformWithSlash + name);
            m_VerifyABMD5List.erase(name);
            s_VerifyFile.Change();
        });
}

Routine ResourceUpdateModule::StoreVerifyList() {
    while (true) {
        if (std::exchange(s_VerifyFile.HasFailed, false))
            s_VerifyFile.Change();
        co_await Until(&IsVerifyListWritten);
        if (!s_VerifyFile.HasFailed)
            co_return;
        co_await AskToRetry(DiskSpace::TextIfShort().value_or(StringConst::GetText(BootTextId::DownloadFailed).value_or("")));
    }
}

void ResourceUpdateModule::BeginWritingVerifyList() {
    s_VerifyFile.End();
    s_VerifyFile.HasChanges = s_VerifyFile.HasFailed = false;
    // Runs on another thread, as the disk may take half a second. Syncs the packs first: after a power failure, the list mustn't name
    // packs that the disk doesn't have.
    const auto write = [](const std::string& folder, const FileList& list) {
        Files::Sync(folder);
        Files::WriteSynced(Files::Join(folder, AppConst::FilesTextVerifyName), JsonValue::Write(list).WriteIndented());
    };
    s_VerifyFile.Writing = std::async(write, s_DPathOfPlatform, m_VerifyABMD5List);  // if no thread is free, this runs in End
}

void ResourceUpdateModule::WriteVerifyListWhenDue() {
    if (s_VerifyFile.HasChanges && Clock::RealTime() - s_VerifyFile.ChangedAt >= SecondsToList && !s_VerifyFile.IsUnderWay())
        BeginWritingVerifyList();
}

bool ResourceUpdateModule::IsVerifyListWritten() {
    if (Clock::FixedFrameTime() > 0)
        FinishVerifyList();  // waits for the thread, so that every run takes the same number of frames
    if (s_VerifyFile.IsUnderWay())
        return false;
    s_VerifyFile.End();
    if (!s_VerifyFile.HasChanges)
        return true;
    BeginWritingVerifyList();
    return false;
}

void ResourceUpdateModule::FinishVerifyList() {
    if (s_VerifyFile.HasChanges)
        BeginWritingVerifyList();
    s_VerifyFile.End();
}

void ResourceUpdateModule::DropVerifyList() {
    m_VerifyABMD5List.clear();
    s_VerifyFile.HasChanges = false;
    s_VerifyFile.End();
}

std::string ResourceUpdateModule::ListedDigest(const std::string& packName) {
    const auto current = m_ABNameMD5List.find(packName);
    return current == m_ABNameMD5List.end() ? "" : current->second;
}
