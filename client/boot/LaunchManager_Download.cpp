// Decides whether this client is updated, has to be replaced or has to wait. Also asks the file server what scripts want to know.
#include "client/boot/LaunchManager.h"

#include "client/assets/packs/PackPlaces.h"
#include "client/boot/Main.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/ServerListConfig.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/login/notices/ForceUpdateWords.h"
#include "client/login/notices/NoticeMgr.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/log/Log.h"
#include "engine/web/WebRequest.h"

namespace {

constexpr int ProbeTries = 3;

ResourceUpdateModule& Update() { return *ResourceUpdateModule::GetInst(); }

void TellOfNewClient(const std::string& url, const NoticeMgr::Action& getClient) {
    NoticeMgr& notices = NoticeMgr::Instance();
    if (notices.CheckNoticeExist(NoticeInfoType::ForceUpdateNotice) &&
        notices.ShowNoticeUI(NoticeInfoType::ForceUpdateNotice, getClient, "", url, true))
        return;
    const ForceUpdateWords words;
    notices.ShowNoticeUICustom(words.Title, words.Text, words.Button, url, getClient, false);
}

}  // namespace

Routine LaunchManager::Download() {
    const ServerListConfig& servers = ServerListConfig::Instance();
    const std::string& version = Client::Version;
    Log::Info(Format("ClientVer({0})[{1}],ServerMinVer[{2}],ServerMaxVer[{3}],FileServerUrl[{4}]", PackPlaces::ClientVersionType, version,
                     servers.GetServerMinVersoin(), servers.GetServerMaxVersoin(), Client::FileServerUrl()));
    const bool isReviewed = Client::IsIOSSPMode;  // an app store's reviewers may play with any version
    const bool isNewest = isReviewed || (servers.IsLatestVersion(version) && !servers.ClientVersionNewThenServer(version));
    const bool hasUpdate = !isNewest || ResourceUpdateModule::IsMiniClient();
    if (hasUpdate && !isReviewed && !servers.InVersion(version))
        co_await ShowForceUpdate(UrlOfNewClient());

    SetPatchUrl(curGroup->group.value_or(""));
    if (TryShowCloseServerNotice()) {
        Main::CreateGameManagerObj();  // the GameManager begins the start anew when the player comes back after a long absence
        co_await Until([] { return false; });
    }
    Log::Warning("DownloadPatchFiles Continue");
    if (hasUpdate)
        ResourceUpdateModule::SetServerNew();
    co_await BundleLoadManager::GetInst()->LoadResource();
}

void LaunchManager::SetPatchUrl(const std::string& group) {
    std::string url = ServerListConfig::Instance().GetPatchServerUrl();
    if (url.empty())
        url = Client::AnsweringFileServer + group + "/assets";
    // No slash at the end: the paths that are added begin with one.
    url.erase(url.find_last_not_of('/') + 1);
    Update().SetUrl(std::move(url));
}

bool LaunchManager::TryShowCloseServerNotice() {
    // Testers have this file, and come in while the servers are closed.
    const bool isLetIn = Files::Exists(Folders::Persistent() + "/omni.tmp");
    if (isLetIn || !NoticeMgr::Instance().CheckNoticeExist(NoticeInfoType::CloseServerNotice))
        return false;
    Update().PausePlayLoadingImage();
    const auto tryAgain = [](SceneObject*) {
        Update().StartPlayLoadingImage(false);
        NoticeMgr::Instance().CloseNoticeUI();
        Update().ReConnectServerAndDownload();
    };
    return NoticeMgr::Instance().ShowNoticeUI(NoticeInfoType::CloseServerNotice, tryAgain, "", "", true);
}

// --- A new client ---

std::string LaunchManager::UrlOfNewClient() const {
    const auto channel = curGroup->channels.find(Client::ChannelToLocateGroup);
    if (channel != curGroup->channels.end() && !channel->second.urls.empty())
        return channel->second.urls.front();
    Log::Error(Format("The group has no address of a new client for channel {0}.", Client::ChannelToLocateGroup));
    return "";
}

Routine LaunchManager::ShowForceUpdate(std::string url) {
    Update().ChangeUIState(UIResUpdateStateEnum::ForceUpdate);
    Update().PausePlayLoadingImage();
    while (true) {  // until the player leaves, or clears the cache and begins anew
        const auto isAnswered = std::make_shared<bool>(false);
        const auto getClient = [url, isAnswered](SceneObject*) {
            Update().StartPlayLoadingImage(false);
            if (!url.empty())
                OpenAddress(url);
            *isAnswered = true;
        };
        TellOfNewClient(url, {nullptr, getClient});
        co_await Until([isAnswered] { return *isAnswered; });
    }
}

// --- Questions of the scripts ---

Routine LaunchManager::CheckAppState(WebRespFinish onfinish) {
    const std::string url = Client::CheckOnlineUrl();
    if (url.find("http") == url.npos)
        co_return Log::Error("[CheckAppState Error:url is invalid ]" + url);
    for (int tries = 1;; ++tries) {
        const auto request = WebRequest::Head(url);
        co_await request;
        Log::Info("[CheckAppState responseCode:]" + ToText(request->Status()));
        const bool isUnknown = request->Status() == 404;
        if (isUnknown || request->Error().empty() || tries == ProbeTries) {
            Client::OnlineState = request->Error().empty() ? AppConst::Online : AppConst::Offline;
            break;
        }
        co_await NextFrame();
    }
    if (onfinish)
        onfinish();
}

Routine LaunchManager::CheckFunctionState(std::string _sFucName, WebRespFinishWithParam onfinish) {
    const std::string group = curGroup ? curGroup->name.value_or("") : "";
    if (group.empty())
        Log::Error("Current group is invalid");
    bool isOn = false;
    if (curGroup) {
        const std::string url = Client::AnsweringFileServer + group + "/switch/" + _sFucName;
        Log::Info("[CheckFunctionState requseturl:]" + url);
        if (url.find("http") == url.npos)
            Log::Error("[CheckFunctionState Error:url is invalid ]" + url);
        for (int tries = 1; !group.empty() && tries <= ProbeTries; ++tries) {
            const auto request = WebRequest::Head(url);
            co_await request;
            Log::Info("[CheckFunctionState responseCode:]" + ToText(request->Status()));
            isOn = request->Error().empty() && request->Status() == 200;
            if (request->Error().empty())
                break;
            co_await NextFrame();
        }
    }
    if (onfinish)
        onfinish(isOn);
}
