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

// The game's side of the maker's platform service: logs the player in and out there, and holds what came of it. The state
// is open: the service's answers write it (WenkSDKMgr), the login screen and the game manager act on it each frame.
class SDKManager {
public:
    // Whom the game's servers let in.
    struct UserAttribute {
        std::string userId, userName, userToken;
    };

    // Who plays. Times are decimal texts.
    struct RoleAttribute {
        std::uint64_t roleId;
        std::int64_t roleLevel;
        std::string roleName;
        std::string roleCT;   // when it was made, as the server says it
        std::string roleLUT;  // when it reached its level, in seconds; empty when that wasn't seen
    };

    // Why the platform is told of the role.
    enum class UploadType : int { CreateRole, EnterGame, RoleLevelUp, ExitGame, CompleteTutorial, PaySuccess, ChangeLanguage };

    // The first call makes the object that the service answers to.
    static SDKManager& Instance();

    void Init() { InitSDK(); }
    void InitSDK();

    // Once the player is logged in there, the continuation runs, and loginSDKCBInfo has the credentials. Without one, an
    // earlier one still waits. Starts the service first if need be.
    void Login(Callback<void()> continuation = {});
    // Whoever logs in tells here what to do when it fails: once, for the next failure.
    void SetLoginFailedListener(Callback<void()> listener) { loginFailedListener = std::move(listener); }
    void InvokeLoginFailCallback();

    void Logout();               // the game leaves when the answer comes
    void LogoutDoNotNeedRep();   // the game has left already
    void Initialize();           // forgets the login, not the service's start

    // The game's servers accepted the account.
    void OnSDKLoginGame(std::string userId, std::string userName, std::string userToken);
    // Asks the payment service whether the account may pay outside the platform's store: SupportThirdPay.
    void CheckIsSupportThirdPay(const std::string& userId);

    // A script's order, as JSON, goes to the platform with the role and account; later the function gets the result. An
    // order that can't be read, or comes before there is a role, is an error.
    void Pay(std::string_view orderJson, ScriptFunction callback) { PayItem(orderJson, std::move(callback)); }
    void PayItem(std::string_view orderJson, ScriptFunction callback);

    // What happens to the role. The platform is told of most, with all that is known of the role.
    void OnPlyerLogin(std::uint64_t creationTime);  // known before the role enters; told to nobody
    void OnRoleCreate(std::uint64_t roleId, const std::string& nickname, std::uint64_t creationTime);
    void OnRoleLogin();
    void OnValueChanged(std::uint32_t key, std::int64_t change, std::int32_t source);  // of the player's values: a new level counts
    void OnTutorialComplete();
    void OnPaySuccess(std::string_view billNumber);
    void OnChangeLanguage(std::string_view) {}  // the platform has nothing to be told
    void Upload(UploadType kind, std::string_view billNumber = "");

    void OnExitGame() {}  // the platform has nothing to be told

    static std::string ChannelName() { return "Hobe"; }

    static inline bool SupportThirdPay = false;   // the account may pay outside the platform's store
    static inline bool SupportWebActivity = false;
    static inline WenkSDKMgr::WenkBaseData platformConfig;  // "app_id", "channel_id" and "extra_params"

    static inline bool isInitSucc = false;
    static inline bool isInitRetry = false;       // a login waits for the service's start
    static inline bool hasCallInitialize = false; // the login screen hasn't seen yet that the login was forgotten

    static inline bool hasCallSDKLogin = false;   // from the login screen, until the game's servers accept it
    static inline std::optional<std::string> loginSDKCBInfo;  // credentials for the game's servers, as JSON
    static inline Callback<void()> _loginCallback;
    static inline std::optional<UserAttribute> currentUser;
    static inline std::optional<RoleAttribute> currentRole;

    static inline bool hasLogout = false;
    static inline bool isLogoutSucc = false;      // until the game has left
    static inline bool logoutDoNotNeedRep = false;
    static inline bool isSwitchAcc = false;       // until the game has left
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
