#pragma once

#include "client/sdk/WenkSDKMgr.h"
#include "engine/frame/Routine.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

class SDKEventController;
class WebRequest;

// Logs the player in and out on the platform of the game's maker, reports the role to it, and sends it the payments. The state is
// public: the WenkSDKMgr writes the platform's answers into it, and the login screen and the GameManager act on it.
class SDKManager {
public:
    // The account that the game's servers have accepted.
    struct UserAttribute {
        std::string userId, userName, userToken;
    };

    // The player's role. Times are decimal numbers as texts.
    struct RoleAttribute {
        std::uint64_t roleId;
        std::int64_t roleLevel;
        std::string roleName;
        std::string roleCT;   // when the role was created, as the game's server sends it
        std::string roleLUT;  // when the role reached its level: Unix time in seconds; empty if that was before this login
    };

    // The events that Upload reports. ChangeLanguage has no code of its own there: it would be reported as EnterGame.
    enum class UploadType : int { CreateRole, EnterGame, RoleLevelUp, ExitGame, CompleteTutorial, PaySuccess, ChangeLanguage };

    // The first call creates the scene object that receives the platform's answers.
    static SDKManager& Instance();

    void Init() { InitSDK(); }
    void InitSDK();

    // Logs the player in on the platform, and calls InitSDK first if that hasn't succeeded yet. After a successful login,
    // loginSDKCBInfo has the credentials, and the continuation is called. Without a continuation, _loginCallback stays as it is.
    void Login(Callback<void()> continuation = {});
    // Sets a listener that is called when a login fails: only once, for the next failure.
    void SetLoginFailedListener(Callback<void()> listener) { loginFailedListener = std::move(listener); }
    void InvokeLoginFailCallback();

    void Logout();              // when the platform confirms it, the GameManager returns to the launcher
    void LogoutDoNotNeedRep();  // for callers that return to the launcher themselves, without waiting for the answer
    void Initialize();          // resets the login, but not isInitSucc; a login that is under way fails

    // Called when the game's servers have accepted the account.
    void OnSDKLoginGame(std::string userId, std::string userName, std::string userToken);
    // Asks the payment service whether the account may pay outside the platform's store. Its answer sets SupportThirdPay.
    void CheckIsSupportThirdPay(const std::string& userId);

    // Sends a script's order, a JSON object, to the platform, together with the role and account. The function gets the result later,
    // as described at payCallback. Throws when the order can't be read or there is no role yet. If the order is an empty text, or
    // only its price can't be read, this is logged, and the function is never called.
    void Pay(std::string_view orderJson, ScriptFunction callback) { PayItem(orderJson, std::move(callback)); }
    void PayItem(std::string_view orderJson, ScriptFunction callback);

    // Called when something happens to the role. Most of these events are reported to the platform, with all that is known of the
    // role.
    void OnPlyerLogin(std::uint64_t creationTime);  // stores when the role was created; isn't reported
    void OnRoleCreate(std::uint64_t roleId, const std::string& nickname, std::uint64_t creationTime);
    void OnRoleLogin();
    void OnValueChanged(std::uint32_t key, std::int64_t change, std::int32_t source);  // only reports a new level
    void OnTutorialComplete();
    void OnPaySuccess(std::string_view billNumber);  // the game doesn't call this function
    void OnChangeLanguage(std::string_view) {}  // isn't reported
    void Upload(UploadType kind, std::string_view billNumber = "");

    void OnExitGame() {}  // isn't reported

    static std::string ChannelName() { return "Hobe"; }

    static inline bool SupportThirdPay = false;  // the account may pay outside the platform's store
    static inline bool SupportWebActivity = false;
    static inline WenkSDKMgr::WenkBaseData platformConfig;  // "app_id", "channel_id" and "extra_params"

    static inline bool isInitSucc = false;
    static inline bool isInitRetry = false;        // a login waits until InitSDK has succeeded
    static inline bool hasCallInitialize = false;  // set by Initialize, reset by the login screen

    static inline bool hasCallSDKLogin = false;  // set by the login screen; reset by Initialize and OnSDKLoginGame
    static inline std::optional<std::string> loginSDKCBInfo;  // credentials for the game's servers, as JSON
    static inline Callback<void()> _loginCallback;
    static inline std::optional<UserAttribute> currentUser;
    static inline std::optional<RoleAttribute> currentRole;

    static inline bool hasLogout = false;
    static inline bool isLogoutSucc = false;       // the player has logged out; the GameManager resets it and returns to the launcher
    static inline bool logoutDoNotNeedRep = false;
    static inline bool isSwitchAcc = false;        // the player has switched accounts; the GameManager handles it like isLogoutSucc
    static inline bool hasReceiveRelogin = false;  // a switch of accounts has succeeded or failed; reset by Initialize and the next login
    static inline bool isShouldRelogin = false;

    static inline ScriptFunction payCallback;  // gets 0 for paid, 1 for failed, 2 for cancelled

private:
    SDKManager();
    void MakeReceiver();
    void CallSDKLogout();
    static const RoleAttribute& CurrentRole();
    static void SetRoleOfPlayer(std::string levelUpTime);

    static void OnThirdPayReply(const WebRequest& reply);

    static inline Callback<void()> loginFailedListener;

    Ref<SDKEventController> m_Receiver;
    RoutineHandle m_ThirdPayCheck;
};
