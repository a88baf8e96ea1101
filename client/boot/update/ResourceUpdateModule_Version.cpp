// Finds out which copy of the packs is the newest, and its version. The version stands in a small table, client.json, in one of the packs.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/BundleLoadRequest.h"
#include "client/assets/packs/PackPlaces.h"
#include "client/config/ClientConfig.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/pack/Pack.h"
#include "engine/pack/TextAsset.h"

namespace {

constexpr std::string_view ClientJsonAssetName = "client.json.bytes";

}  // namespace

std::string ResourceUpdateModule::m_sClientVersionABName() {
    return AssetBundleModule::GetABFileName("lua", "lua_config_client", AppConst::ExtName);
}

ResourceUpdateModule::VersionResult ResourceUpdateModule::ParseClientJsonVersion(std::string_view text) {
    const auto table = text.empty() ? std::nullopt : JsonManager::Parse2Table(text);
    if (!table || table->Count() == 0)
        return {false, ""};
    const ConfigTable::Row row = table->GetRowByIndex(0);
    const auto version = row.find("version");
    return {true, version != row.end() && version->second.IsText() ? std::string(version->second.Text()) : ""};
}

ResourceUpdateModule::VersionResult ResourceUpdateModule::LoadVersionFileFromLocalABFile() {
    Pack* const pack = BundleLoadRequest::LoadAssetbundleSync(PackPlaces::SPath_Url() + m_PlatformName + "/", m_sClientVersionABName());
    if (!pack)
        return {false, ""};
    const auto* const file = pack->Load<TextAsset>(ClientJsonAssetName);
    const std::string text = file ? file->Text() : "";
    if (!file)
        DebugLog::LogError("ReadClientJsonFromABFile_String Error");
    pack->Unload(true);
    return ParseClientJsonVersion(text);
}

ResourceUpdateModule::VersionResult ResourceUpdateModule::LoadVersionFileFromCacheJsonFile() {
    const std::string file = s_DPathOfPlatform + AppConst::ClientVersionName;
    const VersionResult stored = Files::Exists(file) ? ParseClientJsonVersion(Files::ReadText(file)) : VersionResult();
    // A damaged file counts as none: with an empty version, the client would seem outdated, and the player would have to install a new
    // one.
    return stored.second.empty() ? VersionResult() : stored;
}

void ResourceUpdateModule::DecideClientVersion() {
    m_IsNewManifestSaved = false;
    // An update that didn't get to its end has left packs and a list of a version that the server may have taken back.
    // Everything is compared with the server's again; what fits stays.
    const bool isBrokenOff = Files::Exists(s_DPathOfPlatform + AppConst::ClientVersionName + PackPlaces::TheNewString);

    const auto [isInstalled, installedVersion] = LoadVersionFileFromLocalABFile();
    const auto [isUpdated, updatedVersion] = LoadVersionFileFromCacheJsonFile();
    if (!isInstalled && !isUpdated) {
        PackPlaces::ClientVersionType = ClientVersionNewType::ServerNew_SPath;  // other files may be damaged, too
        UI_MessageBox_Manager::GetInst()->ShowMessageBox_Tips(
            "<color=red>SPath lua_config_client.vantor3d can't find</color>", [] { UI_MessageBox_Manager::GetInst()->CloseUI(); });
        return;
    }
    m_CheckFileTxtMD5Ok = !isBrokenOff && TryCheckFileTxt();
    if (isUpdated) {
        PackPlaces::ClientVersionType = m_CheckFileTxtMD5Ok ? ClientVersionNewType::DPathNew : ClientVersionNewType::ServerNew_DPath;
        if (!m_CheckFileTxtMD5Ok && !isBrokenOff)
            Log::Error("m_CheckFileTxtMD5Ok == false");
        Client::SetClientVersionAndFileServerUrl(updatedVersion);
        SetIsMiniClient(false);
    } else {
        PackPlaces::ClientVersionType = isBrokenOff ? ClientVersionNewType::ServerNew_SPath : ClientVersionNewType::SPathNew;
        Client::SetClientVersionAndFileServerUrl(installedVersion);
        SetIsMiniClient(!Client::Client_Config().IncludeAssetBundle);
        Log::Warning(Format("IsMiniClient = {0}", IsMiniClient()));
    }
}

bool ResourceUpdateModule::IsServerNew() {
    return PackPlaces::ClientVersionType == ClientVersionNewType::ServerNew_SPath ||
           PackPlaces::ClientVersionType == ClientVersionNewType::ServerNew_DPath;
}

void ResourceUpdateModule::SetServerNew() {
    if (PackPlaces::ClientVersionType == ClientVersionNewType::SPathNew)
        PackPlaces::ClientVersionType = ClientVersionNewType::ServerNew_SPath;
    else if (PackPlaces::ClientVersionType == ClientVersionNewType::DPathNew)
        PackPlaces::ClientVersionType = ClientVersionNewType::ServerNew_DPath;
}

Routine ResourceUpdateModule::TryDownloadClientVersionFile() {
    Log::Warning("[ResUpdate] TryDownloadClientVersionFile");
    co_await Download(m_sClientVersionABName(), OnClientVersionFileDownloaded);
    Log::Warning("[ResUpdate] DownloadClientVersionFile OK");
}

bool ResourceUpdateModule::OnClientVersionFileDownloaded(const Bytes& bytes) {
    Pack* const pack = Pack::OpenBytes(*bytes);
    if (!pack)
        return false;
    const auto* const file = pack->Load<TextAsset>(ClientJsonAssetName);
    const std::optional<std::string> json = file ? std::optional(std::string(file->Bytes())) : std::nullopt;
    pack->Unload(true);  // before SaveNewClientJson, which may throw: the next try opens the pack again
    if (json)
        SaveNewClientJson(*json);
    return true;
}

// The file also tells the next start that an update is under way: it is renamed when the update is complete.
void ResourceUpdateModule::SaveNewClientJson(std::string_view bytes) {
    const std::string path = s_DPathOfPlatform + AppConst::ClientVersionName + PackPlaces::TheNewString;
    Files::MakePlace(path);
    if (!Files::Holds(path, bytes))  // a full disk that already has the file must not cause an error
        Files::Write(path, bytes);
}

void ResourceUpdateModule::TakeVersionFromPacks() {
    const std::string text = AssetBundleModule::GetInst()->LoadConfigBytes("client/client.json", ".bytes").value_or("");
    const auto [isFound, version] = ParseClientJsonVersion(text);
    if (!isFound)
        return;
    Client::SetClientVersionAndFileServerUrl(version);
    if (m_IsNewManifestSaved)
        SaveNewClientJson(text);
}
