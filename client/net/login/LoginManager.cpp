#include "client/net/login/LoginManager.h"

#include "client/assets/ResourceManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/AppFacade.h"
#include "client/framework/GameManager.h"
#include "client/net/Net.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/UI_MessageBox_Manager.h"
#include "client/ui/UI_Waiting_Panel_Manager.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"

namespace {

constexpr std::string_view LoginScene = "Scenes_Login", LauncherScene = "Scenes_Launcher";

}  // namespace

void LoginManager::OnStarted() {
    s_Instance = this;
    GetSceneObject().KeepAcrossLoads();
}

void LoginManager::ShowLoginPanel() {
    if (Scenes::IsLoaded(LoginScene)) {
        AppFacade::Instance().AddManager<GameManager>("GameManager")->Init();
        loginShown = true;
        StartRoutine(CloseUpdateScreen());
    }
    UI_Waiting_Panel_Manager::GetInstance();
}

Routine LoginManager::CloseUpdateScreen() {
    co_await NextFrame();
    if (ResourceUpdateModule* const update = ResourceUpdateModule::GetInst())
        update->ReleaseModule();
}

bool LoginManager::IsInGame() const { return loginShown && !Scenes::IsLoaded(LoginScene); }

void LoginManager::Logout() {
    Net::Instance().Disconnect();
    ReturnToLauncher();
}

void LoginManager::JumpToCheckUpdate() {
    SDKManager::Instance().LogoutDoNotNeedRep();
    ReturnToLauncher();
}

void LoginManager::ReturnToLauncher() {
    if (resetting)
        return;
    loginShown = false;
    resetting = true;
    UI_Waiting_Panel_Manager::GetInstance()->ClosedUI();
    Net::Instance().Close();
    ResourceManager::GetInst()->SetResourceLoadOk(false);
    ResourceManager::GetInst()->SetResourceLoading(false);
    StartRoutine(ReturnToLauncherRoutine());
    UI_MessageBox_Manager::GetInst()->ClearAll();
}

Routine LoginManager::ReturnToLauncherRoutine() {
    if (GameManager* const game = AppFacade::Instance().GetManager<GameManager>("GameManager"))
        co_await game->Reset();
    Scenes::Replace(LauncherScene);
    resetting = false;
}

const Class<LoginManager> LoginManager::s_Class("LoginManager", [](Builder<LoginManager>& c) {
    c.Base<Manager>();
    c.Function("ShowLoginPanel", &LoginManager::ShowLoginPanel);
    c.Function("IsInGame", &LoginManager::IsInGame);
    c.Function("Logout", &LoginManager::Logout);
    c.Function("JumpToCheckUpdate", &LoginManager::JumpToCheckUpdate);
});
