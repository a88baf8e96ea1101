#include "client/login/LoginManager.h"

#include "client/config/ClientConfig.h"
#include "client/config/ServerListConfig.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/login/screens/UI_Login_Panel_Update.h"
#include "client/login/screens/UI_Logo_Panel.h"
#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/BackKey.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/device/Preferences.h"
#include "engine/input/Keyboard.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/Scenes.h"

#include <utility>

namespace {

constexpr std::string_view LoginScene = "Scenes_Login";

// A full server takes no new accounts: there, only players who already have one can log in.
Packet::LoginReq::Mode LoginMode() {
    using enum ServerListConfig::ServerState;
    const int state = ServerListConfig::Instance().GetServerState(Preferences::GetInt("LastServer"));
    return state == static_cast<int>(BURST) ? Packet::LoginReq::MODE_LOGIN_ONLY : Packet::LoginReq::MODE_LOGIN_REGISTER;
}

const Class<LoginManager::ErrorCodeConnect> s_ConnectErrors("LoginManager.ErrorCodeConnect");

const Class<LoginManager::ErrorCodeVerify> s_VerifyErrors("LoginManager.ErrorCodeVerify");

const Class<LoginManager::ErrorCodeActivate> s_ActivateErrors("LoginManager.ErrorCodeActivate");

}  // namespace

void LoginManager::OnStarted() {
    if (!s_Instance)  // a script may add another LoginManager
        s_Instance = this;
    GetSceneObject().KeepAcrossLoads();
}

void LoginManager::ShowLoginPanel() {
    if (Scenes::IsLoaded(LoginScene)) {
        const std::string panel = Client::IsIOSSPMode ? "ui_review_login_panel_" + Client::Client_Config().ReviewUI : "ui_login_panel";
        PanelManager::CreatePanel(panel, {this, &LoginManager::OnLoginPanelCreated}, false);
    }
    UI_Waiting_Panel_Manager::GetInstance();
}

void LoginManager::OnLoginPanelCreated(SceneObject* panel) {
    if (resetting)  // the panel was still loading when the player left for the launcher
        return PanelManager::ClosePanelUI(panel);
    loginPanel = &panel->Need<UI_Login_Panel_Update>();
    loginShown = true;
    if (UI_Logo_Panel* const logo = UI_Logo_Panel::GetInst())
        logo->CloseUI();
}

void LoginManager::CloseLogin() {
    NoticeMgr::Instance().CloseNoticeUI();  // "enter" can be pressed while the notice loads and, on tall screens, below the notice
    if (const Ref<UI_Login_Panel_Update> panel = std::exchange(loginPanel, {}))
        panel->CloseUI();
}

bool LoginManager::IsInGame() const { return loginShown && !Scenes::IsLoaded(LoginScene); }

void LoginManager::OnLateFrame() {
    if (loginShown && Keyboard::WasPressed(KeyCode::Escape) && !BackKey::HasAnswered() && !Scenes::IsLoaded("Loading")) {
        DebugLog::Log("ExitGame--->");
        ExitGame();
    }
}

std::uint64_t LoginManager::Accid() const {
    if (!token)
        throw MissingReference("No login server has accepted an account yet.");
    return token->accid();
}

void LoginManager::LoginVerifyReq() {
    Packet::LoginReq request;
    request.set_zone(Client::Zone);
    request.set_platform(Client::SDKChannel);
    if (Account)
        request.set_account(*Account);
    if (Password)
        request.set_password(*Password);
    request.set_sdk_id(Client::sdkid());
    request.set_mode(LoginMode());
    Net::Instance().Send(Packet::LOGIN_REQ, request, false);
}

void LoginManager::GameVerifyReq(bool isfirst) {
    Packet::TokenLoginReq request;
    if (token)
        *request.mutable_token() = *token;
    request.set_isfirst(isfirst);
    Net::Instance().Send(Packet::TOKEN_LOGIN_REQ, request, false);
}

void LoginManager::LoginActivateReq() {
    Packet::LoginActivateReq request;
    request.set_zone(Client::Zone);
    request.set_platform(Client::SDKChannel);
    if (Account)
        request.set_account(*Account);
    if (ActiveCode)
        request.set_code(*ActiveCode);
    Net::Instance().Send(Packet::LOGIN_ACTIVATE_REQ, request, false);
}

void LoginManager::OnLoginVerifyRep(bool ok, const Packet::Token* received) {
    if (received || !m_IsTokenInUse)
        token = received ? std::make_shared<const Packet::Token>(*received) : nullptr;
    TellAll(LoginVerifiedHandler, ok);
}

void LoginManager::OnGameVerifyRep(bool ok) {
    m_IsTokenInUse = ok;
    TellAll(GameVerifiedHandler, ok);
}

void LoginManager::OnLoginActivateRep(bool ok) { TellAll(LoginActivatedHandler, ok); }

void LoginManager::TellAll(const Callbacks<bool>& listeners, bool ok) {
    for (const Callback<void(bool)>& listener : listeners.Listeners())
        StartRoutine(Tell({nullptr, [listener, ok] { listener(ok); }}));
}

// An error of the scripts ends this routine, and not the login.
Routine LoginManager::Tell(Callback<void()> listener) {
    listener();
    co_return;
}

void LoginManager::TestHostException() { ThrowMissingReference(); }

const Class<LoginManager> LoginManager::s_Class("LoginManager", [](Builder<LoginManager>& c) {
    c.Base<Manager>();
    c.Property("Instance", &LoginManager::Instance);
    c.Function("ShowLoginPanel", &LoginManager::ShowLoginPanel);
    c.Function("CloseLogin", &LoginManager::CloseLogin);  // closes the login screen and its notice
    c.Function("IsInGame", &LoginManager::IsInGame);
    c.Variable("Account", &LoginManager::Account);  // the account's name; "undefined" after a login on the platform
    c.Variable("Password", &LoginManager::Password);  // the password; after a login on the platform, the platform's credentials
    c.Variable("ActiveCode", &LoginManager::ActiveCode);  // the activation code that a login server may ask for
    c.Property("Accid", &LoginManager::Accid);
    c.Function("Login", &LoginManager::Login);
    c.Function("Activate", &LoginManager::Activate);
    c.Function("Relogin", &LoginManager::Relogin);
    c.Function("LoginVerifyReq", &LoginManager::LoginVerifyReq);  // sends Account and Password; Login connects first, then calls this
    c.Function("GameVerifyReq", &LoginManager::GameVerifyReq);  // sends the account's token; isfirst is true in Login, false in Relogin
    c.Function("LoginActivateReq", &LoginManager::LoginActivateReq);  // sends ActiveCode; Activate connects first, then calls this
    c.Variable("LoginVerifiedHandler", &LoginManager::LoginVerifiedHandler);  // gets whether a login server has accepted the account
    c.Variable("LoginActivatedHandler", &LoginManager::LoginActivatedHandler);  // gets whether the activation code was accepted
    c.Variable("GameVerifiedHandler", &LoginManager::GameVerifiedHandler);  // gets whether a game server has accepted the account's token
    c.Variable("LoginSuccessHandler", &LoginManager::LoginSuccessHandler);  // called after a login, but before the game server's queue
    c.Variable("GameReadyHandler", &LoginManager::GameReadyHandler);  // the scripts' own: the client never calls it
    c.Variable("errorcode_connect", &LoginManager::errorcode_connect);  // the scripts' own: the client never sets it
    // Why a server refused the account last; set after LoginVerifiedHandler or GameVerifiedHandler was called.
    c.Variable("errorcode_verify", &LoginManager::errorcode_verify);
    // Why a server refused the activation code last; set after LoginActivatedHandler was called.
    c.Variable("errorcode_activate", &LoginManager::errorcode_activate);
    c.Function("Logout", &LoginManager::Logout);
    c.Function("UnLogin", &LoginManager::UnLogin);
    c.Function("JumpToCheckUpdate", &LoginManager::JumpToCheckUpdate);
    c.Function("ForceLogOut", &LoginManager::ForceLogOut);  // tells the player, then logs out and returns to the launcher
    c.Function("SwitchAccount", &LoginManager::SwitchAccount);  // asks, then logs the player out and leaves the game for the launcher
    c.Function("ExitGame", &LoginManager::ExitGame);  // ends the program, after a question
    // Asks the payment service whether the account with this id may pay outside the platform's store. When the answer
    // has come, LuaHelper.IsSupporThirdPay returns it.
    c.Function("CheckIsSupportThirdPay",
               [](const LoginManager&, const std::string& userId) { SDKManager::Instance().CheckIsSupportThirdPay(userId); });
    c.Function("TestHostException", &LoginManager::TestHostException);
});
