// Which packs are read from where, and which have to be downloaded.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/boot/DiskSpace.h"
#include "client/boot/StringConst.h"
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"
#include "client/framework/AppConst.h"
#include "client/net/login/notices/NoticeMgr.h"
#include "client/ui/language/LanguageMgr.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "client/framework/DebugLog.h"
#include "engine/log/Log.h"

#include <algorithm>

namespace {

constexpr std::int64_t AskFromBytes = 1024 * 1024;  // a smaller patch is simply loaded

}  // namespace

std::string ResourceUpdateModule::GetFileExtension(std::string_view name) {
    const std::size_t dot = name.rfind('.');
    return dot == name.npos ? "" : std::string(name.substr(dot));
}

std::vector<std::string> ResourceUpdateModule::FilterABNamesByVariant(std::vector<std::string> names) {
    AssetBundleModule& packs = *AssetBundleModule::GetInst();
    packs.GetLanguageGameSetting();
    std::erase_if(names, [&](const std::string& name) {
        const std::string extension = GetFileExtension(name);
        const auto isOf = [&](const std::string& variant) { return extension.find(variant) != extension.npos; };
        // One that isn't there for this player is taken from another variant.
        const auto isTaken = [&] {
            return !extension.empty() && packs.RemapVariantName(name.substr(0, name.size() - extension.size())) == name;
        };
        return extension != AppConst::ExtName && !isOf(packs.LanguageVariantName()) && !isOf(packs.ConfigVariantName()) && !isTaken();
    });
    return names;
}

std::vector<std::string> ResourceUpdateModule::GetCheckABNameList() {
    std::vector<std::string> names;
    for (const auto& [name, digest] : m_ABNameMD5List)
        if (name != m_PlatformName)  // the manifest has its own way, and its new digest would never get into the list
            names.push_back(name);
    return FilterABNamesByVariant(std::move(names));
}

void ResourceUpdateModule::CheckLocalPathABFileList() {
    m_LoadFromSPathABFileList.clear();
    m_LoadFromDPathABFileList.clear();
    m_NeedUpdateABFileList.clear();
    const bool isSPathNew = m_ClientVersionType == ClientVersionNewType::SPathNew;
    (!IsMiniClient() && isSPathNew ? m_LoadFromSPathABFileList : m_LoadFromDPathABFileList).push_back(m_PlatformName);
    m_CheckABNameList = GetCheckABNameList();
    const std::string suffix = "." + LanguageMgr::Instance().Variant();
    int added = 0, updated = 0;
    for (const std::string& name : m_CheckABNameList) {
        if (m_SPathABMD5List.contains(name) && (isSPathNew || CheckABFileExistAndMD5(name, false, true, false, false))) {
            m_LoadFromSPathABFileList.push_back(name);
        } else if (m_VerifyABMD5List.contains(name)) {
            if (CheckABFileExistAndMD5(name, true, true, false, false)) {
                m_LoadFromDPathABFileList.push_back(name);
            } else {
                AddToDownloadABList(name);
                ++updated;
            }
        } else if (IsIOSSPMode) {
        } else if (!isSPathNew || name.ends_with(suffix)) {
            AddToDownloadABList(name);
            ++added;
        } else {
            DebugLog::LogErrorFormat("SPathNew : CheckLocalPathABFileList==>[{0}] can't find in SPath.", name);
        }
    }
    DebugLog::LogFormat("=================CheckLocalPathABFileList OK: "
                        "Count[SPath:{0},DPath:{1},addNum:{2},updateNum:{3},all:{4}]=================",
                        m_LoadFromSPathABFileList.size(), m_LoadFromDPathABFileList.size(), added, updated, m_CheckABNameList.size());
}

void ResourceUpdateModule::AddToDownloadABList(const std::string& packName) {
    if (std::ranges::find(m_NeedUpdateABFileList, packName) == m_NeedUpdateABFileList.end())
        m_NeedUpdateABFileList.push_back(packName);
}

void ResourceUpdateModule::CheckPatchABFileDiff() {
    IsResetting = false;
    if (!AssetBundleModule::GetInst()->AssetBundleManifestObject())
        return DebugLog::LogError("AssetBundles.AssetBundleManager.AssetBundleManifestObject == null");
    if (!m_CheckFileTxtMD5Ok)
        return DebugLog::LogError("CheckFileTxtMD5Ok == false, Error!");
    m_PatchABFileDiffList.clear();
    m_NeedDownLoadAllSize = 0;
    m_IsContinueDownloadABFile = false;
    BuildPatchABFileDiffList();
    ForgetReplacedPacks();
    if (m_NeedDownLoadAllSize < AskFromBytes)
        m_IsContinueDownloadABFile = true;
    else if (!AskToUpdate())
        BeginUpdate();
}

// False when nobody will answer.
bool ResourceUpdateModule::AskToUpdate() {
    NoticeMgr& notices = NoticeMgr::Instance();
    if (!notices.CheckNoticeExist(NoticeInfoType::UpdateNotice))
        return false;
    const float megabytes = static_cast<float>(m_NeedDownLoadAllSize) / static_cast<float>(AskFromBytes);
    PausePlayLoadingImage();
    const auto agreed = [this](SceneObject*) {
        StartPlayLoadingImage(false);
        BeginUpdate();
    };
    return notices.ShowNoticeUI(NoticeInfoType::UpdateNotice, {this, agreed},
                                Format(StringConst::GetText(BootTextId::UpdatingConfig).value_or(""), megabytes), ToText(megabytes), true);
}

void ResourceUpdateModule::BeginUpdate() {
    if (const auto text = DiskSpace::TextIfShort(m_NeedDownLoadAllSize - SizeOfReplaced()))
        return AskToRetry(*text, [this] { BeginUpdate(); });
    m_IsContinueDownloadABFile = true;
    ShowUpdating();
}

std::int64_t ResourceUpdateModule::SizeOfReplaced() const {
    std::int64_t bytes = 0;
    for (const std::string& name : m_PatchABFileDiffList)
        if (const std::string file = s_DPathOfPlatformWithSlash + name; Files::Exists(file))
            bytes += Files::Size(file);
    return bytes;
}

void ResourceUpdateModule::ShowUpdating() {
    if (!m_UpdatePanel)
        return;
    m_UpdatePanel->ChangeState(UIResUpdateStateEnum::ResUpdating);
    m_UpdatePanel->SetText(StringConst::GetText(BootTextId::UpdatingResources).value_or(""), "");
    m_UpdatePanel->SetProcessBarShow(true);
}

void ResourceUpdateModule::BuildPatchABFileDiffList() {
    if (!IsServerNew() && m_NeedUpdateABFileList.empty())
        return DebugLog::LogErrorFormat("CheckLocalABFileDiff Error: ClientVersionType=[{0}]", m_ClientVersionType);
    const FileList& base = m_ClientVersionType == ClientVersionNewType::ServerNew_SPath ? m_SPathABMD5List : m_VerifyABMD5List;
    int added = 0, updated = 0;
    for (const std::string& name : m_NeedUpdateABFileList) {
        m_PatchABFileDiffList.push_back(name);
        auto size = m_ABNameAndSizeList.find(name);
        if (size == m_ABNameAndSizeList.end())
            size = m_ABNameAndSizeList.find("\"" + name + "\"");
        if (size != m_ABNameAndSizeList.end())
            m_NeedDownLoadAllSize += size->second;
        else
            DebugLog::LogErrorFormat("m_ABNameAndSizeList Dic Error:[{0}] can't find", name);
        ++(base.contains(name) ? updated : added);
    }
    DebugLog::LogFormat("----------------------CheckPatchABFileDiff List:addNum[{0}],updateNum[{1}]----------------------", added, updated);
}

void ResourceUpdateModule::SetPatchFileListToDPath() {
    m_LoadFromDPathABFileList.insert(m_LoadFromDPathABFileList.end(), m_PatchABFileDiffList.begin(), m_PatchABFileDiffList.end());
    m_PatchABFileDiffList.clear();
}
