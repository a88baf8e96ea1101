#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/PackPlaces.h"
#include "client/boot/LaunchManager.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"
#include "client/config/ClientConfig.h"
#include "client/config/package/PackageFile.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/scripting/Util.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/PlatformService.h"
#include "engine/web/WebRequest.h"

namespace {

void StartCrashAgent() {
    PlatformService& agent = PlatformService::CrashAgent();
    agent.Call("SetDebugMode", {false});
    agent.Call("Configure", {Format("chan-{0}", Client::ChannelToLocateGroup), Device::Profile().Version, "unknown", 0});
    agent.Call("Start", {Client::Client_Config().CrashAgentID});
    agent.Call("ReportExceptions", {true});
}

}  // namespace

// --- Life ---

void ResourceUpdateModule::OnCreated() {
    m_Instance = this;
    PackPlaces::LoadFromSPathABFileList.clear();
    PackPlaces::LoadFromDPathABFileList.clear();
    m_PlatformName = AssetBundleModule::PlatformName();
    PackPlaces::ClientVersionType = ClientVersionNewType::None;
    DebugLog::SetEnableState(true, false);
    FileLogDebug::SetIsEditorState(false, true);
    PackPlaces::DPath_Url = Util::DataPath() + "assets/";
    // Only assigned when it differs: a script may begin a second update while another thread reads this text to store packs.
    if (const std::string folder = PackPlaces::DPath_Url + m_PlatformName; s_DPathOfPlatform != folder)
        s_DPathOfPlatform = folder;
    s_DPathOfPlatformWithSlash = s_DPathOfPlatform + "/";
    StartCrashAgent();
    SDKManager::Instance().Init();
}

void ResourceUpdateModule::OnStarted() {
    Screen::SetNeverSleep(true);
    if (CheckIsNewSetup())
        DeleteLocalCache();
    FindInstalled();
    Client::ChannelToLocateGroup = Client::ChannelToGetGoodsId();
    PanelManager::GetInst();
    GetSceneObject().KeepAcrossLoads();
    ReConnectServerAndDownload();
}

// Whether the application has another list of packs than at the last start, because it was installed or replaced.
bool ResourceUpdateModule::CheckIsNewSetup() {
    const std::string& key = AppConst::NewSetupCheckStringKeyStr;
    const std::string saved = Preferences::GetText(key), packaged = ReadPackaged(FilesTextMD5NamePath());
    DebugLog::LogFormat("[CheckIsNewSetup] CheckNewSetupCheckStringKeyStr:{0},SavedNewSetupCheckStringKeyStr:{1}", packaged, saved);
    if (!saved.empty() && saved == packaged)
        return false;
    Preferences::SetText(key, packaged);
    return true;
}

// Reads a file that came with the application. Empty when there is no such file.
std::string ResourceUpdateModule::ReadPackaged(const std::string& name) {
    return Files::Exists(PackPlaces::SPath_Url() + name) ? *PackageFile(name).Reply->Bytes() : "";
}

void ResourceUpdateModule::FindInstalled() {
    DecideClientVersion();
    if (PackPlaces::ClientVersionType == ClientVersionNewType::SPathNew && !IsMiniClient())
        CopyFilsTextToFilesTextVerity();
    ReadFileListJsonVerify();
}

void ResourceUpdateModule::OnDestroyed() {
    if (SceneObject* const object = SceneObject::Find("ResourceUpdate"))
        Destroy(object);
}

void ResourceUpdateModule::ReleaseModule() {
    if (m_UpdatePanel)
        m_UpdatePanel->CloseUI();
    m_UpdatePanel = nullptr;
    Destroy(this);
}

void ResourceUpdateModule::BreakOff() {
    StopStart();
    ReleaseModule();
}

void ResourceUpdateModule::ReConnectServerAndDownload() {
    StopStart();
    StartRoutine(LaunchManager::Instance().Start());
}

// Stops a start that is under way: else that could finish, and begin the game, beside whatever comes next. Scripts may have created
// other modules: their starts are stopped, too, since they would interfere with this module's.
void ResourceUpdateModule::StopStart() {
    for (Component* const module : SceneObject::FindComponents(Class<ResourceUpdateModule>::Info(), true))
        static_cast<ResourceUpdateModule*>(module)->StopAllRoutines();
    BundleLoadManager::GetInst()->StopAllRoutines();
    BundleLoadManager::GetInst()->ResetDownload();
}

// --- Stored flags ---

bool ResourceUpdateModule::IsMiniClient() { return Preferences::GetInt(AppConst::IsMiniClient) > 0; }

void ResourceUpdateModule::SetIsMiniClient(bool is) {
    if (is)
        Preferences::SetInt(AppConst::IsMiniClient, 1);
    else
        Preferences::Delete(AppConst::IsMiniClient);
}

const Class<ResourceUpdateModule> ResourceUpdateModule::s_Class("ResourceUpdateModule", [](Builder<ResourceUpdateModule>& c) {
    c.Base<Behaviour>();
});
