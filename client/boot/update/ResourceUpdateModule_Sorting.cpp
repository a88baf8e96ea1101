// Which packs are read from where, and which have to be downloaded.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/PackPlaces.h"
#include "client/boot/DiskSpace.h"
#include "client/config/ClientConfig.h"
#include "client/config/LanguageMgr.h"
#include "client/config/StringConst.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/login/notices/NoticeMgr.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"

#include <algorithm>

namespace {

// Sorts the packs of the current list by where they are read from, and works out what to download.
// CheckLocalPathABFileList comes first and fills the lists for installed, downloaded and outdated
// packs. From the outdated ones, CheckPatchABFileDiff builds the download list and its total size,
// and may stop to ask the player or wait for disk space. SetPatchFileListToDPath finally hands the
// download list over to the packs read from the download folder.
constexpr std::int64_t AskFromBytes = 1024 * 1024;  // smaller updates are downloaded without asking the player

// Removes packs for other languages and builds than the player's.
void FilterABNamesByVariant(std::vector<std::string>& names) {
    AssetBundleModule& packs = *AssetBundleModule::GetInst();
    packs.GetLanguageGameSetting();
    std::erase_if(names, [&](const std::string& name) {
        const std::size_t dot = name.rfind('.');
        const std::string extension = dot == name.npos ? "" : name.substr(dot);
        // Looks for the variant anywhere in the extension, dot included: "ui/a.en" gives ".en",
        // which contains "en". An empty variant would match every extension.
        const auto isOf = [&](const std::string& variant) { return extension.find(variant) != extension.npos; };
        // If a pack has no variant for the player, another variant is used.
        const auto isTaken = [&] {
            // The name without its extension is mapped to the variant in use, and the pack stays
            // only if that gives this very name.
            return !extension.empty() && packs.RemapVariantName(name.substr(0, name.size() - extension.size())) == name;
        };
        return extension != AppConst::ExtName && !isOf(packs.LanguageVariantName()) && !isOf(packs.ConfigVariantName()) && !isTaken();
    });
}

}  // namespace

std::vector<std::string> ResourceUpdateModule::GetCheckABNameList() {
    std::vector<std::string> names;
    for (const auto& [name, digest] : m_ABNameMD5List)
        if (name != m_PlatformName)  // the list of downloads isn't updated for the manifest's pack, which would always seem outdated
            names.push_back(name);
    FilterABNamesByVariant(names);
    return names;
}

// Starts from empty lists, so it can run again after the file list or the version type has
// changed. An installed copy is preferred to a downloaded one.
void ResourceUpdateModule::CheckLocalPathABFileList() {
    PackPlaces::LoadFromSPathABFileList.clear();
    PackPlaces::LoadFromDPathABFileList.clear();
    m_NeedUpdateABFileList.clear();
    const bool isSPathNew = PackPlaces::ClientVersionType == ClientVersionNewType::SPathNew;
    (!IsMiniClient() && isSPathNew ? PackPlaces::LoadFromSPathABFileList : PackPlaces::LoadFromDPathABFileList).push_back(m_PlatformName);
    const std::vector<std::string> names = GetCheckABNameList();
    const std::string suffix = "." + LanguageMgr::Instance().Variant();
    int added = 0, updated = 0;
    for (const std::string& name : names) {
        const auto installed = m_SPathABMD5List.find(name), downloaded = m_VerifyABMD5List.find(name);
        // If the installed packs are the newest, their digests aren't compared. Otherwise, an
        // installed pack with digest A where the list says B falls through to the downloaded copy,
        // which is used if its digest is B and its file exists.
        if (installed != m_SPathABMD5List.end() && (isSPathNew || installed->second.MD5 == ListedDigest(name))) {
            PackPlaces::LoadFromSPathABFileList.push_back(name);
        } else if (downloaded != m_VerifyABMD5List.end()) {
            // The list of downloads also names packs that came with the application, and a file may have been deleted.
            if (downloaded->second.MD5 == ListedDigest(name) && Files::Exists(s_DPathOfPlatformWithSlash + name)) {
                PackPlaces::LoadFromDPathABFileList.push_back(name);
            } else {
                m_NeedUpdateABFileList.push_back(name);
                ++updated;
            }
        } else if (Client::IsIOSSPMode && Client::Client_Config().IncludeAssetBundle) {
        } else if (!isSPathNew || name.ends_with(suffix)) {
            // While the installed packs are the newest, only a missing pack that ends with the
            // language suffix is fetched. Another missing one is just logged and enters no list.
            m_NeedUpdateABFileList.push_back(name);
            ++added;
        } else {
            DebugLog::LogErrorFormat("SPathNew : CheckLocalPathABFileList==>[{0}] can't find in SPath.", name);
        }
    }
    // The first two counts include the manifest's pack, but "all" doesn't: two installed packs and
    // one downloaded pack give 4 in sum, with 3 for "all".
    DebugLog::LogFormat(
        "=================CheckLocalPathABFileList OK: "
        "Count[SPath:{0},DPath:{1},addNum:{2},updateNum:{3},all:{4}]=================",
        PackPlaces::LoadFromSPathABFileList.size(), PackPlaces::LoadFromDPathABFileList.size(), added, updated, names.size());
}

// BuildPatchABFileDiffList only adds to the list and the total, so both are reset here. The
// unlisted packs must be found before SizeOfReplaced counts them.
Routine ResourceUpdateModule::CheckPatchABFileDiff() {
    m_PatchABFileDiffList.clear();
    m_NeedDownLoadAllSize = 0;
    BuildPatchABFileDiffList();
    FindUnlistedPacks();
    if (m_NeedDownLoadAllSize < AskFromBytes)
        co_return;
    co_await AskToUpdate();
    // Files that will be replaced or deleted count as room: 50 MB to download over 30 MB of old
    // files need 20 MB more. Everything is measured again after each answer.
    while (const auto text = DiskSpace::TextIfShort(m_NeedDownLoadAllSize - SizeOfReplaced()))
        co_await AskToRetry(*text);
    ChangeUIState(UIResUpdateStateEnum::ResUpdating);
    SetUIText(StringConst::GetText(BootTextId::UpdatingResources).value_or(""), "", "");
}

Routine ResourceUpdateModule::AskToUpdate() {
    NoticeMgr& notices = NoticeMgr::Instance();
    if (!notices.CheckNoticeExist(NoticeInfoType::UpdateNotice))
        co_return;
    // The constant is also the number of bytes in a megabyte: 5767168 bytes are shown as 5.5.
    const float megabytes = static_cast<float>(m_NeedDownLoadAllSize) / static_cast<float>(AskFromBytes);
    // Shared with the callback, which may outlive this routine.
    const auto isAnswered = std::make_shared<bool>(false);
    const auto agreed = [isAnswered](SceneObject*) { *isAnswered = true; };
    PausePlayLoadingImage();
    if (!notices.ShowNoticeUI(NoticeInfoType::UpdateNotice, {this, agreed},
                              Format(StringConst::GetText(BootTextId::UpdatingConfig).value_or(""), megabytes), ToText(megabytes), true))
        co_return;  // the notice isn't shown, so there will be no answer
    co_await Until([isAnswered] { return *isAnswered; });
    StartPlayLoadingImage(false);
}

std::int64_t ResourceUpdateModule::SizeOfReplaced() const {
    std::int64_t bytes = 0;
    // No file counts twice: packs to download come from the current list, and unlisted ones are
    // those it lacks.
    for (const auto* const names : {&m_PatchABFileDiffList, &m_UnlistedPacks})
        for (const std::string& name : *names)
            if (const std::string file = s_DPathOfPlatformWithSlash + name; Files::Exists(file))
                bytes += Files::Size(file);
    return bytes;
}

void ResourceUpdateModule::BuildPatchABFileDiffList() {
    // Decides only whether a pack is logged as added or updated, not whether it is downloaded.
    const FileList& base = PackPlaces::ClientVersionType == ClientVersionNewType::ServerNew_SPath ? m_SPathABMD5List : m_VerifyABMD5List;
    int added = 0, updated = 0;
    for (const std::string& name : m_NeedUpdateABFileList) {
        m_PatchABFileDiffList.push_back(name);
        auto size = m_ABNameAndSizeList.find(name);
        // The list may have the name in quotation marks, as part of the key.
        if (size == m_ABNameAndSizeList.end())
            size = m_ABNameAndSizeList.find("\"" + name + "\"");
        // A pack without a known size is still downloaded, but adds nothing to the total that
        // decides whether the player is asked.
        if (size != m_ABNameAndSizeList.end())
            m_NeedDownLoadAllSize += size->second;
        else
            DebugLog::LogErrorFormat("m_ABNameAndSizeList Dic Error:[{0}] can't find", name);
        ++(base.contains(name) ? updated : added);
    }
    DebugLog::LogFormat("----------------------CheckPatchABFileDiff List:addNum[{0}],updateNum[{1}]----------------------", added, updated);
}

// Call it once the packs are on the disk, and after ForgetReplacedPacks, which needs the list that
// is emptied here. A second call adds nothing.
void ResourceUpdateModule::SetPatchFileListToDPath() {
    PackPlaces::LoadFromDPathABFileList.insert(
        PackPlaces::LoadFromDPathABFileList.end(), m_PatchABFileDiffList.begin(), m_PatchABFileDiffList.end());
    m_PatchABFileDiffList.clear();
}
