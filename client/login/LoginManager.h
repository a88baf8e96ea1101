#pragma once

#include "client/framework/messages/Manager.h"
#include "engine/frame/Routine.h"
#include "engine/script/Event.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ProcessAutoReloginWait;
class ProcessGameEnter;
class SceneObject;
class UI_Login_Panel_Update;
namespace Packet {
class Token;
}

// The player's session with the game's servers, from the login screen into the game, and back to the launcher. What goes
// wrong on the way becomes a message box; nothing is tried again without the player, except one relogin for each lost link.
//
//     Login -> login server -> game server -> queue -> roles        LoginRoutine, BeginGameEntry
//     the link is lost -> the same game server -> what was kept     ReloginRoutine
//     Logout, JumpToCheckUpdate, the server's notice -> launcher    ReturnToLauncher
class LoginManager final : public Manager {
public:
    enum class ErrorCodeConnect : int { CONNECT_ERROR_NONE = 0, CONNECT_ERROR_UNUSUAL = 1, CONNECT_ERROR_TIMEOUT = 2 };
    enum class ErrorCodeVerify : int {
        VERIFY_ERROR_NONE = 0,
        VERIFY_ERROR_LOGIN_PARAM = 1,
        VERIFY_ERROR_LOGIN_PASSWORD = 2,
        VERIFY_ERROR_LOGIN_ACTIVATE = 3,     // the account needs an activation code
        VERIFY_ERROR_LOGIN_FIRSTCREATE = 4,  // so does this one, which was made just now
        VERIFY_ERROR_GAME_VERIFY = 5,        // a game server doesn't accept the token
        VERIFY_ERROR_GAME_OVERLOAD = 6,
    };
    enum class ErrorCodeActivate : int {
        ACTIVATE_ERROR_NONE = 0,
        ACTIVATE_ERROR_PARAM = 1,
        ACTIVATE_ERROR_NOCODE = 2,
        ACTIVATE_ERROR_REUSE = 3,
        ACTIVATE_ERROR_UNKNOWN = 4,
    };

    static const Ref<LoginManager>& Instance() { return s_Instance; }  // none before the first frame after the start

    // --- The login screen ---

    // Everything is up to date: the login screen comes.
    void ShowLoginPanel();
    Callback<void()> LoginScreenHandler;  // it has come, or is gone already: what was to be seen until then may go
    void CloseLogin();  // with its news
    // The player has come in, and the scene of the start is gone.
    bool IsInGame() const;
    // From the login until the player leaves: he is in the game, or on his way.
    bool HasSession() const { return IsInGame() || !m_Chain.HasEnded() || gameEnter; }
    // The session has ended by itself, and only the box that says so leads back to the login.
    bool IsCutOff() const { return m_IsCutOff || m_IsForcedOut; }

    // Who logs in. After a platform's login, the account is "undefined" and the password what the platform said.
    std::optional<std::string> Account, Password, ActiveCode;
    std::uint64_t Accid() const;  // throws MissingReference before a login server has accepted the account

    // One at a time: who asks for the same again waits for the first.
    void Login();       // with Account and Password
    void Activate();    // with ActiveCode, then logs in
    void Relogin();     // restores the lost link to the game server
    void OnLinkLost();  // the same, but asks the player first when that has been in vain too often

    // --- Requests, each sent once, and what the servers answer ---

    void LoginVerifyReq();
    void GameVerifyReq(bool isfirst);
    void LoginActivateReq();

    // For the handlers of the answers. A refusal, without a token, drops the earlier one, unless a game server has accepted that.
    void OnLoginVerifyRep(bool ok, const Packet::Token* token);
    void OnGameVerifyRep(bool ok);
    void OnLoginActivateRep(bool ok);
    void OnLogout(int reason);  // a Packet::LogoutNtf::Reason
    void QueueToEnterGame(int queueNum);
    void ReadyToEnterGame();
    void CloseGameEntry();  // whatever a server has said of the player's turn, another one knows nothing of it

    // For the steps that wait for an answer.
    Callbacks<bool> LoginVerifiedHandler, LoginActivatedHandler, GameVerifiedHandler;
    Callback<void()> LoginSuccessHandler;  // a game server has accepted the player
    Callback<void()> GameReadyHandler;     // the scripts' own

    // Why the servers refused last.
    ErrorCodeConnect errorcode_connect = ErrorCodeConnect::CONNECT_ERROR_NONE;  // the scripts' own
    ErrorCodeVerify errorcode_verify = ErrorCodeVerify::VERIFY_ERROR_NONE;
    ErrorCodeActivate errorcode_activate = ErrorCodeActivate::ACTIVATE_ERROR_NONE;

    // --- Leaving ---

    // Takes down the game, or an update that is still under way. Who can do that stands above this class, and puts it here.
    static inline Routine (*EndGame)() = nullptr;

    void Logout();             // the player has left the account: back to the launcher
    void UnLogin();            // leaves the game server, and stays at the login screen
    void LeaveAccount();       // the same, and he leaves the platform's account with it, whatever that says
    void JumpToCheckUpdate();  // leaves the platform's account too: back to the launcher

    // Boxes that ask first, or say that it has to be.
    void ForceLogOut();
    void SwitchAccount();
    void ExitGame();

    [[noreturn]] void TestHostException();  // for scripts that try out their error reports

    void OnStarted() override;
    void OnLateFrame() override;  // the back key, unless a screen has answered it

private:
    static const Class<LoginManager> s_Class;

    // What a chain was asked for, and with what.
    using Purpose = std::vector<std::optional<std::string>>;
    void StartChain(const Routine& chain, Purpose purpose = {});
    void EndChain();
    void StopChain();
    Routine LoginRoutine();
    void TellAll(const Callbacks<bool>& listeners, bool ok);
    Routine Tell(Callback<void()> listener);
    Routine ActivateRoutine();
    Routine ReloginRoutine();
    Routine ReturnToLauncherRoutine();
    void OnLoginFailed(bool isRefused, std::string_view what);
    void ForgetPlatformLogin();

    void StartAutoReloginWait();
    void CloseReloginWait();
    void BeginGameEntry();
    ProcessGameEnter& GameEnter();  // made when there is none
    void CloseSteps();
    void LeaveGameServer();
    void ReturnToLauncher();

    // Each closes its box first.
    using Answer = void (LoginManager::*)();
    void ShowBox(int hint, Answer ok = nullptr);
    void AskBox(int hint, Answer ok, Answer cancel = nullptr);
    Callback<void()> Then(Answer answer);

    void ShowLoginNetworkError();
    void ShowReloginNetworkError();
    void ShowVerifyError(ErrorCodeVerify code);
    void ShowReloginRefused(ErrorCodeVerify code);
    void ShowActivateError(ErrorCodeActivate code);

    void OpenActivationPanel();
    void DropLinkAndCheckUpdate();
    void AskToLeaveAccount();
    void Quit();

    void OnLoginPanelCreated(SceneObject* panel);

    static inline Ref<LoginManager> s_Instance;

    bool loginShown = false;
    bool resetting = false;  // on the way back to the launcher
    bool m_IsCutOff = false;
    bool m_IsForcedOut = false;  // whatever becomes of the link meanwhile
    std::shared_ptr<const Packet::Token> token;
    bool m_IsTokenInUse = false;  // until the next login
    std::shared_ptr<ProcessAutoReloginWait> reloginWait;
    std::shared_ptr<ProcessGameEnter> gameEnter;
    Ref<UI_Login_Panel_Update> loginPanel;
    RoutineHandle m_Chain;
    Purpose m_Purpose;
    int m_Stops = 0;  // of chains, so far
};
