#include "client/sdk/SDKManager.h"

#include "client/boot/DebugConfig.h"
#include "client/framework/DebugLog.h"
#include "client/net/login/LoginManager.h"
#include "client/sdk/SDKEventController.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

SDKManager& SDKManager::Instance() {
    static SDKManager instance;
    return instance;
}

SDKManager::SDKManager() {
    SceneObject* const receiver = SceneObject::Create(std::string(WenkSDKMgr::SDK_RECEIVER));
    receiver->AddComponent<SDKEventController>();
    receiver->KeepAcrossLoads();
}

void SDKManager::InitSDK() { WenkSDKMgr::Inst().Init(); }

void SDKManager::Login(Callback<void()> continuation) {
    DebugLog::Log("Login--->");
    hasReceiveRelogin = isShouldRelogin = false;
    if (continuation)
        _loginCallback = std::move(continuation);
    isInitRetry = !isInitSucc;
    if (isInitSucc)
        WenkSDKMgr::Inst().Login();
    else
        InitSDK();
}

void SDKManager::InvokeLoginFailCallback() {
    // Taken out first: it may begin another login, with a listener of its own.
    std::exchange(loginFailedListener, {})();
}

void SDKManager::Logout() {
    isLogoutSucc = logoutDoNotNeedRep = false;
    CallSDKLogout();
}

void SDKManager::LogoutDoNotNeedRep() {
    logoutDoNotNeedRep = true;
    CallSDKLogout();
}

void SDKManager::CallSDKLogout() { WenkSDKMgr::Inst().Logout(); }

void SDKManager::Initialize() {
    hasCallSDKLogin = isLogoutSucc = isSwitchAcc = isShouldRelogin = hasReceiveRelogin = logoutDoNotNeedRep = false;
    loginSDKCBInfo.reset();
    hasCallInitialize = true;
    // Whoever waits for a login would wait for ever.
    if (std::exchange(_loginCallback, {}))
        InvokeLoginFailCallback();
}

void SDKManager::OnSDKLoginGame(std::string userId, std::string userName, std::string userToken) {
    currentUser = {std::move(userId), std::move(userName), std::move(userToken)};
    hasCallSDKLogin = hasReceiveRelogin = isShouldRelogin = false;
    loginSDKCBInfo.reset();
    SupportThirdPay = false;  // until the payment service says otherwise
    if (LoginManager* const login = LoginManager::Instance(); login && DebugConfig::Ask(&DebugConfig::IsThirdPayOpen))
        login->CheckIsSupportThirdPay(currentUser->userId);
    SupportWebActivity = DebugConfig::Ask(&DebugConfig::IsWebActivityOpen);
}

void SDKManager::ExitGame() {
    DebugLog::Log("ExitGame--->");
    LoginManager::Instance()->ExitGame();
}
