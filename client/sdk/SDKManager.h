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

// The game's side of the maker's platform service: logs the player in and out on the platform, and holds the results. The state is
// public: the WenkSDKMgr writes the service's answers into it, and the login screen and the game manager act on it.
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
        std::string roleCT;   // when it was made, as the server says it
        std::string roleLUT;  // when it reached its level, in seconds; empty when that wasn't seen
    };

    // The event that is reported to the platform.
    enum class UploadType : int { CreateRole, EnterGame, RoleLevelUp, ExitGame, CompleteTutorial, PaySuccess, ChangeLanguage };

    // The first call makes the object that the service answers to.
    static SDKManager& Instance();

    void Init() { InitSDK(); }
    void InitSDK();

    // Logs the player in on the platform, and starts the service first if need be. Then loginSDKCBInfo has the credentials, and the
    // continuation is called. Without a continuation, the one of an earlier call stays.
    void Login(Callback<void()> continuation = {});
    // Sets what is called when a login fails. It is called once, for the next failure.
    void SetLoginFailedListener(Callback<void()> listener) { loginFailedListener = std::move(listener); }
    void InvokeLoginFailCallback();

    void Logout();               // the game returns to the launcher when the answer comes
    void LogoutDoNotNeedRep();   // the game is on its way to the launcher already
    void Initialize();           // forgets the login, not the service's start

    // Called when the game's servers have accepted the account.
    void OnSDKLoginGame(std::string userId, std::string userName, std::string userToken);
    // Asks the payment service whether the account may pay outside the platform's store: SupportThirdPay.
    void CheckIsSupportThirdPay(const std::string& userId);

    // Sends a script's order, a JSON object, to the platform, together with the role and account. The function gets the result later,
    // as described at payCallback. Throws when the order can't be read or there is no role yet.
    void Pay(std::string_view orderJson, ScriptFunction callback) { PayItem(orderJson, std::move(callback)); }
    void PayItem(std::string_view orderJson, ScriptFunction callback);

    // Called when something happens to the role. Most of these events are reported to the platform, with all that is known of the role.
    void OnPlyerLogin(std::uint64_t creationTime);  // when the role was made; isn't reported
    void OnRoleCreate(std::uint64_t roleId, const std::string& nickname, std::uint64_t creationTime);
    void OnRoleLogin();
    void OnValueChanged(std::uint32_t key, std::int64_t change, std::int32_t source);  // of the player's values; reports a new level
    void OnTutorialComplete();
    void OnPaySuccess(std::string_view billNumber);
    void OnChangeLanguage(std::string_view) {}  // isn't reported
    void Upload(UploadType kind, std::string_view billNumber = "");

    void OnExitGame() {}  // isn't reported

    static std::string ChannelName() { return "Hobe"; }

    static inline bool SupportThirdPay = false;   // the account may pay outside the platform's store
    static inline bool SupportWebActivity = false;
    static inline WenkSDKMgr::WenkBaseData platformConfig;  // "app_id", "channel_id" and "extra_params"

    static inline bool isInitSucc = false;
    static inline bool isInitRetry = false;       // a login waits for the service's start
    static inline bool hasCallInitialize = false; // set by Initialize, reset by the login screen

    static inline bool hasCallSDKLogin = false;   // set by the login screen, until the game's servers accept the account
    static inline std::optional<std::string> loginSDKCBInfo;  // credentials for the game's servers, as JSON
    static inline Callback<void()> _loginCallback;
    static inline std::optional<UserAttribute> currentUser;
    static inline std::optional<RoleAttribute> currentRole;

    static inline bool hasLogout = false;
    static inline bool isLogoutSucc = false;      // the player has logged out; reset when the game leaves
    static inline bool logoutDoNotNeedRep = false;
    static inline bool isSwitchAcc = false;       // the player has changed his account; reset when the game leaves
    static inline bool hasReceiveRelogin = false; // until the next login
    static inline bool isShouldRelogin = false;

    static inline ScriptFunction payCallback;     // gets 0 for paid, 1 for failed, 2 for cancelled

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
