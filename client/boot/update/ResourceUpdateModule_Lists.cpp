// File lists: what the application brought, what the current version consists of, and what has been downloaded.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/ResourceManager.h"
#include "client/boot/StringConst.h"
#include "client/boot/update/HttpDownloader.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/AppConst.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "client/framework/DebugLog.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"

#include <chrono>
#include <future>
#include <tuple>

namespace {

constexpr int ListTriesUnasked = 5;
constexpr float SecondsToList = 3;  // so much is loaded again after a kill

// The list of downloads on its way to the disk.
struct {
    bool HasChanges = false;
    float ChangedAt = 0;  // the oldest change
    std::future<void> Writing;

    void Change() {
        if (!std::exchange(HasChanges, true))
            ChangedAt = Clock::RealTime();
    }
    bool IsUnderWay() const { return Writing.valid() && Writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready; }
    void End() try {
        if (Writing.valid())
            Writing.get();
    } catch (const std::exception& error) {
        Log::Error("The list of downloads can't be stored: " + std::string(error.what()));
    }
} s_VerifyFile;

}  // namespace

const std::string& ResourceUpdateModule::PathOf(std::string& path, const std::string& fileName) {
    if (path.empty())
        path = m_PlatformName + "/" + fileName;
    return path;
}
const std::string& ResourceUpdateModule::FilesTextNamePath() { return PathOf(m_FilesTextNamePath, AppConst::FilesSizeName); }
const std::string& ResourceUpdateModule::FilesTextMD5NamePath() { return PathOf(m_FilesTextMD5NamePath, AppConst::FilesMD5Name); }
const std::string& ResourceUpdateModule::FilesTextVerifyNamePath() {
    return PathOf(m_FilesTextVerifyNamePath, AppConst::FilesTextVerifyName);
}

bool ResourceUpdateModule::ExistsDPathFileList() { return Files::Exists(DPath_Url() + FilesTextNamePath()); }

// --- Reading ---

// Nothing for an empty file. Throws for one that can't be read as a list.
std::optional<ResourceUpdateModule::FileList> ResourceUpdateModule::ReadList(std::string_view text) {
    return text.empty() ? std::nullopt : JsonManager::Deserialize<FileList>(text);
}

void ResourceUpdateModule::ParseFileList(std::string_view text) {
    const auto list = ReadList(text.empty() ? Files::ReadText(DPath_Url() + FilesTextNamePath()) : std::string(text));
    m_ABNameMD5List.clear();
    m_ABNameAndSizeList.clear();
    if (list)
        for (const auto& [name, file] : *list) {
            if (Files::LeadsOut(name)) {
                Log::Error("The file list names a pack outside of its folder: " + name);
                continue;
            }
            m_ABNameMD5List.insert_or_assign(name, file.MD5);
            m_ABNameAndSizeList.insert_or_assign(name, file.size);
        }
    m_DownloadFileTxtOk = true;
}

void ResourceUpdateModule::LoadSPathFileList() try {
    if (auto list = ReadList(ReadPackaged(FilesTextNamePath())))
        m_SPathABMD5List = std::move(*list);
} catch (const std::exception& error) {
    Log::Error("The list of the installed packs can't be read: " + std::string(error.what()));
}

void ResourceUpdateModule::ReadFileListJsonVerify() {
    FinishVerifyList();
    m_VerifyABMD5List.clear();
    m_SPathABMD5List.clear();
    LoadSPathFileList();
    const std::string path = DPath_Url() + FilesTextVerifyNamePath();
    if (Files::Exists(path))
        m_VerifyABMD5List = JsonManager::DeserializeFile<FileList>(path).value_or(FileList());
}

// --- Checking and fetching the current list ---

void ResourceUpdateModule::ReadFileTxtMD5AndCheck(std::string_view text) {
    const std::string lines = text.empty() ? Files::ReadText(DPath_Url() + FilesTextMD5NamePath()) : std::string(text);
    if (lines.empty())
        return;
    std::string expected = lines.substr(0, lines.find('\n'));
    expected.erase(expected.find_last_not_of(" \t\r") + 1);
    const std::string found = Util::md5file(DPath_Url() + FilesTextNamePath()).first;
    DebugLog::LogFormat("ReadFileTxtMD5AndCheck:[{0}]----[{1}]", expected, found);
    if (expected == found)
        m_CheckFileTxtMD5Ok = true;
}

void ResourceUpdateModule::TryCheckFileTxt(bool retry) {
    if (ExistsDPathFileList() && Files::Exists(DPath_Url() + FilesTextMD5NamePath()))
        ReadFileTxtMD5AndCheck("");
    if (m_CheckFileTxtMD5Ok || !retry)
        return;
    if (m_FileTxtRetryCount++ < ListTriesUnasked)
        TryDownloadFileTxt(false);
    else
        AskToRetry(StringConst::GetText(BootTextId::DownloadFailed).value_or(""), [this] { TryDownloadFileTxt(true); });
}

void ResourceUpdateModule::TryDownloadFileTxt(bool resetRetryCount) {
    m_DownloadFileTxtOk = m_DownloadFileTxtMD5Ok = m_CheckFileTxtMD5Ok = false;
    if (resetRetryCount)
        m_FileTxtRetryCount = 0;
    StartRoutine(DoDownloadFileTxt());
}

// The digest always, the list only when the digest isn't that of the one at hand.
Routine ResourceUpdateModule::DoDownloadFileTxt() {
    DebugLog::LogFormat("DoDownloadFileTxt>>>,url:{0}", m_Url);
    if (m_Url.empty())
        co_return Log::Error("DoDownloadFileTxt Error: url is null");
    m_Downloader = std::make_shared<HttpDownloader>(std::vector{m_Url});
    co_await DownloadAndWriteToFile("/" + FilesTextMD5NamePath(), [this](const Bytes& bytes) {
        SaveBytesToFile(AppConst::FilesMD5Name, *bytes);
        return m_DownloadFileTxtMD5Ok = true;
    });
    TryCheckFileTxt(false);
    if (m_CheckFileTxtMD5Ok) {
        DebugLog::Log("TryCheckFileTxt Ok ,need not download filelist");
        ParseFileList("");
        co_return;
    }
    DebugLog::Log("TryCheckFileTxt fail ,need download filelist");
    co_await DownloadAndWriteToFile("/" + FilesTextNamePath(), [this](const Bytes& bytes) {
        SaveBytesToFile(AppConst::FilesSizeName, *bytes);
        OnFileListDownloaded();
        return true;
    });
    co_await NextFrame();
    TryCheckFileTxt(true);
}

// A list that can't be read counts as one whose digest is wrong: it is fetched again.
void ResourceUpdateModule::OnFileListDownloaded() try {
    ParseFileList("");
} catch (const std::exception& error) {
    Log::Error("the file list from the server can't be read: " + std::string(error.what()));
    Files::Delete(DPath_Url() + FilesTextNamePath());
}

// --- What has been downloaded ---

void ResourceUpdateModule::CopyFilsTextToFilesTextVerity(bool force, bool fromPackage) {
    const std::string target = DPath_Url() + FilesTextVerifyNamePath();
    if (!force && Files::Exists(target))
        return;
    if (fromPackage) {
        if (const std::string list = ReadPackaged(FilesTextNamePath()); !list.empty())
            SaveBytesToFile(AppConst::FilesTextVerifyName, list);
    } else if (ExistsDPathFileList()) {
        Files::Copy(DPath_Url() + FilesTextNamePath(), target);
    }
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
    const std::string file = s_DPathOfPlatformWithSlash + packName;
    if (CheckCanLoadFromSPath(packName) && m_SPathABMD5List.erase(packName) && Files::Exists(file))
        return;  // a download takes its place
    if (m_VerifyABMD5List.erase(packName)) {
        s_VerifyFile.Change();
        FinishVerifyList();  // or the next start would look for it
    }
    Files::Delete(file);
}

// After a kill, nobody may take a new file for the old one that the list still names, or a part of one for all of it. Packs that
// came with the application are named, too, but have no file.
void ResourceUpdateModule::ForgetReplacedPacks() {
    for (const std::string& packName : m_PatchABFileDiffList)
        if (m_VerifyABMD5List.contains(packName) && CheckDPathABFileExist(packName)) {
            m_VerifyABMD5List.erase(packName);
            s_VerifyFile.Change();
        }
}

void ResourceUpdateModule::BeginWritingVerifyList() {
    s_VerifyFile.End();
    s_VerifyFile.HasChanges = false;
    // The disk may take half a second. What the list names reaches it first, or a loss of power could leave the name alone.
    const auto write = [](const std::string& folder, const FileList& list) {
        Files::Sync(folder);
        Files::WriteSynced(Files::Join(folder, AppConst::FilesTextVerifyName), JsonValue::Write(list).WriteIndented());
    };
    s_VerifyFile.Writing = std::async(std::launch::async, write, s_DPathOfPlatform, m_VerifyABMD5List);
}

void ResourceUpdateModule::WriteVerifyListWhenDue() {
    if (s_VerifyFile.HasChanges && Clock::RealTime() - s_VerifyFile.ChangedAt >= SecondsToList && !s_VerifyFile.IsUnderWay())
        BeginWritingVerifyList();
}

bool ResourceUpdateModule::IsVerifyListWritten() {
    if (Clock::FixedFrameTime() > 0)
        FinishVerifyList();  // or it would take another number of frames in each run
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

// --- Comparing a pack ---

ABFileMD5State ResourceUpdateModule::CheckABFileMD5State(const std::string& packName, bool isDPath, bool useVerifyRecord,
                                                         bool withNewSuffix, bool skipPlainCheck) {
    const FileList& records = isDPath ? m_VerifyABMD5List : m_SPathABMD5List;
    const auto record = records.find(packName);
    std::string digest;
    if ((!isDPath || useVerifyRecord) && record != records.end()) {
        digest = record->second.MD5;
    } else if (!isDPath) {
        return ABFileMD5State::FileNotExist;
    } else {
        const std::string path = s_DPathOfPlatformWithSlash + packName, tested = path + (withNewSuffix ? TheNewString : "");
        if ((!skipPlainCheck && !Files::Exists(path)) || !Files::Exists(tested))
            return ABFileMD5State::FileNotExist;
        digest = Util::md5file(tested).first;
    }
    const auto current = m_ABNameMD5List.find(packName);
    if (current == m_ABNameMD5List.end())
        return ABFileMD5State::MD5NotExit;
    return current->second == digest ? ABFileMD5State::ExistAndMD5Same : ABFileMD5State::ExistAndMD5Diff;
}

bool ResourceUpdateModule::CheckABFileExistAndMD5(const std::string& packName, bool isDPath, bool useVerifyRecord, bool withNewSuffix,
                                                  bool skipPlainCheck) {
    return CheckABFileMD5State(packName, isDPath, useVerifyRecord, withNewSuffix, skipPlainCheck) == ABFileMD5State::ExistAndMD5Same;
}

bool ResourceUpdateModule::CheckDPathABFileExist(std::string_view packName) {
    return Files::Exists(s_DPathOfPlatformWithSlash + std::string(packName));
}

std::string ResourceUpdateModule::ListedDigest(const std::string& packName) {
    const auto current = m_ABNameMD5List.find(packName);
    return current == m_ABNameMD5List.end() ? "" : current->second;
}

void ResourceUpdateModule::StartCheckABFile() {
    m_IsDown = false;
    const Ref<ResourceUpdateModule> self = this;
    ResourceManager::GetInst()->LoadResource([self] {
        if (self)
            self->m_IsDown = true;
    });
}
