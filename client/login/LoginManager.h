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

// The player's session with the game's servers, from the login screen into the game, and back to the launcher. Errors on the way are
// shown in a message box, and only the player tries again, except for at most one automatic relogin after each lost link.
//
//     Login -> login server -> game server -> queue -> roles        LoginRoutine, BeginGameEntry
//     the link is lost -> the same game server -> kept messages     ReloginRoutine
//     Logout, JumpToCheckUpdate, the server's logout -> launcher    ReturnToLauncher
class LoginManager final : public Manager {
public:
    enum class ErrorCodeConnect : int { CONNECT_ERROR_NONE = 0, CONNECT_ERROR_UNUSUAL = 1, CONNECT_ERROR_TIMEOUT = 2 };
    enum class ErrorCodeVerify : int {
        VERIFY_ERROR_NONE = 0,
        VERIFY_ERROR_LOGIN_PARAM = 1,
        VERIFY_ERROR_LOGIN_PASSWORD = 2,
        VERIFY_ERROR_LOGIN_ACTIVATE = 3,     // the account needs an activation code
        VERIFY_ERROR_LOGIN_FIRSTCREATE = 4,  // the account was made just now, and needs an activation code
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

    static const Ref<LoginManager>& Instance() { return s_Instance; }  // nothing before the LoginManager's own first frame

    // --- The login screen ---

    // Opens the login screen if the scene Scenes_Login is loaded. The launcher calls this when everything is up to date.
    void ShowLoginPanel();
    Callback<void()> LoginScreenHandler;  // called when the login screen is ready and when it closes, to close the update screen
    void CloseLogin();  // closes the login screen and its notice
    // Whether the player is in the game: the login screen has been open, and the login scene is gone. The player may not have
    // logged in, as in a demo.
    bool IsInGame() const;
    // Whether the player is in the game or logging in.
    bool HasSession() const { return IsInGame() || !m_Chain.HasEnded() || gameEnter; }
    // Whether the server has ended the session, a lost link couldn't be restored, or ForceLogOut was called: then the player can
    // only go on through the message box about this.
    bool IsCutOff() const { return m_IsCutOff || m_IsForcedOut; }

    // Who logs in. After a login on the platform, the account is "undefined", and the password holds the platform's credentials.
    std::optional<std::string> Account, Password, ActiveCode;
    std::uint64_t Accid() const;  // throws MissingReference before a login server has accepted the account

    // While a login or activation runs, repeating it with the same data does nothing, and any other login or activation replaces it.
    void Login();       // logs in with Account and Password
    void Activate();    // sends ActiveCode, then logs in
    void Relogin();     // restores the lost link to the game server; ignored during a login
    void OnLinkLost();  // calls Relogin, or asks the player after too many attempts in vain

    // --- Requests, each sent once, and what the servers answer ---

    void LoginVerifyReq();
    void GameVerifyReq(bool isfirst);
    void LoginActivateReq();

    // The handlers of the servers' answers call these. A refusal comes without a token. It clears the earlier token, unless a game
    // server has accepted that one since the latest login began.
    void OnLoginVerifyRep(bool ok, const Packet::Token* token);
    void OnGameVerifyRep(bool ok);
    void OnLoginActivateRep(bool ok);
    void OnLogout(int reason);  // a Packet::LogoutNtf::Reason
    void QueueToEnterGame(int queueNum);
    void ReadyToEnterGame();
    void CloseGameEntry();  // forgets the queue of a game server, before another one is asked

    // Called with whether a server has agreed.
    Callbacks<bool> LoginVerifiedHandler, LoginActivatedHandler, GameVerifiedHandler;
    Callback<void()> LoginSuccessHandler;  // called after a login, but before the game server's queue; not after a relogin
    Callback<void()> GameReadyHandler;     // for scripts only: the client never calls it

    // Why a server refused the last time. These stay as they are when a later request succeeds.
    ErrorCodeConnect errorcode_connect = ErrorCodeConnect::CONNECT_ERROR_NONE;  // for scripts only: the client never sets it
    ErrorCodeVerify errorcode_verify = ErrorCodeVerify::VERIFY_ERROR_NONE;
    ErrorCodeActivate errorcode_activate = ErrorCodeActivate::ACTIVATE_ERROR_NONE;

    // --- Leaving ---

    // Ends the game, or an update that is still under way. Set by GameManager.cpp, which lies in a higher layer.
    static inline Routine (*EndGame)() = nullptr;

    void Logout();             // leaves the game server, and returns to the launcher
    void UnLogin();            // leaves the game server, and stays at the login screen
    void LeaveAccount();       // calls Logout, and logs out of the platform's account without waiting for its answer
    void JumpToCheckUpdate();  // logs out of the platform's account, and returns to the launcher

    // These begin with a message box: ForceLogOut tells the player, the others ask.
    void ForceLogOut();
    void SwitchAccount();
    void ExitGame();

    [[noreturn]] void TestHostException();  // always throws MissingReference: for scripts that try out their error reports

    void OnStarted() override;
    void OnLateFrame() override;  // handles the back key, unless a screen has done so

private:
    static const Class<LoginManager> s_Class;

    // A chain is a routine of several steps: a login, an activation or a relogin. Its purpose is the data that it was started with, by
    // which StartChain recognises a repeated request.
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
    ProcessGameEnter& GameEnter();  // makes the entry if there is none
    void CloseSteps();
    void LeaveGameServer();
    void ReturnToLauncher();

    // The box closes before its answer is called.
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
    bool m_IsForcedOut = false;  // by ForceLogOut; a restored link doesn't reset it
    std::shared_ptr<const Packet::Token> token;
    bool m_IsTokenInUse = false;  // a game server has accepted it since the latest login began
    std::shared_ptr<ProcessAutoReloginWait> reloginWait;
    std::shared_ptr<ProcessGameEnter> gameEnter;
    Ref<UI_Login_Panel_Update> loginPanel;
    RoutineHandle m_Chain;
    Purpose m_Purpose;
    int m_Stops = 0;  // number of calls of StopChain
};
