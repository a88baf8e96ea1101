/*
 * Takes the player off the game server and, for a logout or an update check, back to the launcher
 * scene. Both of those end in ReturnToLauncher, which tears the session down and leaves the change
 * of scene to a routine. From then until the new scene is in place, resetting is true: StartChain
 * begins no login, and a second return does nothing. UnLogin stays in the current scene and only
 * forgets the platform's credentials.
 */
#include "client/login/LoginManager.h"

#include "client/assets/ResourceManager.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/log/ScriptError.h"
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
    // Has to go out first: after Disconnect there is no link left to send it on.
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
    // Scripts may have destroyed something that one of these steps needs. The player has to get out nevertheless.
    Attempt([] {
        if (UI_Waiting_Panel_Manager::IsExist())  // GetInstance would make a panel, perhaps before there are packs to load it from
            UI_Waiting_Panel_Manager::GetInstance()->ClosedUI();
    });
    Attempt([this] { CloseLogin(); });
    Attempt([] { Net::Instance().Close(); });
    Attempt([] { Player::Self().OnLogout(); });
    Attempt([] { Player::Self().Release(); });
    Attempt([] { ResourceManager::GetInst()->SetResourceLoadOk(false); });
    StartRoutine(ReturnToLauncherRoutine());
    UI_MessageBox_Manager::GetInst()->ClearAll();
}

Routine LoginManager::ReturnToLauncherRoutine() {
    co_await EndGame();
    Scenes::Replace("Scenes_Launcher");
    // Lowered only now, since a login begun during the teardown would lose its scene.
    resetting = false;
}
