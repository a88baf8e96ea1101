#include "client/net/login/LoginManager.h"

#include "client/assets/ResourceManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/framework/GameManager.h"
#include "client/net/Net.h"
#include "client/net/login/notices/NoticeMgr.h"
#include "client/net/messages/Packet.pb.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/object/Scenes.h"

void LoginManager::Logout() {
    CloseLogin();
    NoticeMgr::Instance().CloseNoticeUI();
    LeaveGameServer();
    ReturnToLauncher();
}

void LoginManager::UnLogin() {
    LeaveGameServer();
    ForgetPlatformLogin();
}

void LoginManager::LeaveGameServer() {
    Net::Instance().Send(Packet::LOGOUT_REQ, Packet::LogoutReq(), false);
    CloseSteps();
    Net::Instance().Disconnect();
}

void LoginManager::JumpToCheckUpdate() {
    SDKManager::Instance().LogoutDoNotNeedRep();
    ReturnToLauncher();
}

void LoginManager::ReturnToLauncher() {
    if (resetting)
        return;
    loginShown = false;
    m_IsCutOff = m_IsForcedOut = false;
    resetting = true;
    CloseSteps();
    if (UI_Waiting_Panel_Manager::IsExist())  // perhaps there are no packs yet to load one from
        UI_Waiting_Panel_Manager::GetInstance()->ClosedUI();
    CloseLogin();
    // The player may have been away for long in the middle of an update. The next one would find its remains.
    if (ResourceUpdateModule* const update = ResourceUpdateModule::GetInst())
        update->BreakOff();
    Net::Instance().Close();
    Player::Self().OnLogout();
    Player::Self().Release();
    ResourceManager::GetInst()->SetResourceLoadOk(false);
    StartRoutine(ReturnToLauncherRoutine());
    UI_MessageBox_Manager::GetInst()->ClearAll();
}

Routine LoginManager::ReturnToLauncherRoutine() {
    if (const Ref<GameManager> game = GameManager::Instance()) {
        co_await game->Reset();
        game->StartRoutine(game->StartWhenLoaded());  // the login screen may wait for what they ask the player
    }
    Scenes::Replace("Scenes_Launcher");
    resetting = false;
}
