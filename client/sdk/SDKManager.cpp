/*
 * Drives the login and logout on the platform and keeps the state that belongs to them. Login goes
 * straight to WenkSDKMgr or, before the platform is initialised, through InitSDK; answers come
 * back through the receiver object. Login and Logout reset their flags before they call the
 * platform, so that a late reset can't wipe out an answer. OnSDKLoginGame ends the login: it
 * stores the account, drops the credentials and may start the check for payments outside the
 * store.
 */
#include "client/sdk/SDKManager.h"

#include "client/config/DebugConfig.h"
#include "client/framework/DebugLog.h"
#include "client/role/Player.h"
#include "client/scripting/UtilityHelp.h"
#include "client/sdk/SDKEventController.h"
#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/web/WebRequest.h"

#include <utility>

SDKManager& SDKManager::Instance() {
    static SDKManager instance;
    return instance;
}

SDKManager::SDKManager() {
    MakeReceiver();
    // The listener captures this, which works because the only instance is a static that lives
    // until the program ends.
    Player::Self().OnValueChanged.Add(
        {nullptr, [this](std::uint32_t key, std::int64_t change, std::int32_t source) { OnValueChanged(key, change, source); }});
}

// The object must bear the name SDK_RECEIVER and outlive scene changes, since an answer may come
// after another scene has been loaded.
void SDKManager::MakeReceiver() {
    SceneObject* const receiver = SceneObject::Create(std::string(WenkSDKMgr::SDK_RECEIVER));
    m_Receiver = receiver->AddComponent<SDKEventController>();
    receiver->KeepAcrossLoads();
}

void SDKManager::InitSDK() { WenkSDKMgr::Inst().Init(); }

void SDKManager::Login(Callback<void()> continuation) {
    DebugLog::Log("Login--->");
    if (!m_Receiver)  // scripts have destroyed it: without a new one, the platform's answer would be lost
        MakeReceiver();
    hasReceiveRelogin = isShouldRelogin = false;
    if (continuation)
        _loginCallback = std::move(continuation);
    // Notes that the login itself is still to be done once InitSDK succeeds, because in that case
    // only InitSDK is called below.
    isInitRetry = !isInitSucc;
    if (isInitSucc)
        WenkSDKMgr::Inst().Login();
    else
        InitSDK();
}

void SDKManager::InvokeLoginFailCallback() {
    // Removes the listener before it is called: it may begin another login and set a new listener.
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
    // The exchange both tests and removes the waiting continuation. It is dropped without being
    // called; the failure listener is told instead.
    hasCallInitialize = true;
    // Else the caller of a login that is under way would wait for ever.
    if (std::exchange(_loginCallback, {}))
        InvokeLoginFailCallback();
}

void SDKManager::OnSDKLoginGame(std::string userId, std::string userName, std::string userToken) {
    currentUser = {std::move(userId), std::move(userName), std::move(userToken)};
    hasCallSDKLogin = hasReceiveRelogin = isShouldRelogin = false;
    loginSDKCBInfo.reset();
    SupportThirdPay = false;  // until the payment service says otherwise
    if (DebugConfig::Ask(&DebugConfig::IsThirdPayOpen))
        CheckIsSupportThirdPay(currentUser->userId);
    SupportWebActivity = DebugConfig::Ask(&DebugConfig::IsWebActivityOpen);
}

void SDKManager::CheckIsSupportThirdPay(const std::string& userId) {
    // Without this, the late reply for the previous account could overwrite the result for the new
    // one.
    m_Receiver->StopRoutine(m_ThirdPayCheck);  // it may still run for another account
    const std::string address = platformConfig.GetData("extra_params");
    if (address.find("http") == address.npos) {
        SupportThirdPay = false;
        return;
    }
    OrderedMap<std::string, Json> form;
    form["userId"] = userId;
    form["appId"] = platformConfig.GetData("app_id");
    form["channelId"] = platformConfig.GetData("channel_id");
    m_ThirdPayCheck = m_Receiver->StartRoutine(UtilityHelp::PostWWW(address, std::move(form), {nullptr, &OnThirdPayReply}));
}

void SDKManager::OnThirdPayReply(const WebRequest& reply) {
    constexpr int Supported = 100000;
    // Starts from false, so a reply that can't be read or has no code leaves the payment closed. A
    // code of 100000 opens it, as a number or as a text, because its text form is parsed; 100001
    // doesn't.
    SupportThirdPay = false;
    try {
        const Json answer = Json::Parse(*reply.Bytes());
        if (answer["code"].IsNull())
            throw KeyError("The answer has no \"code\".");
        SupportThirdPay = ParseInt32(answer["code"].TextForm()) == Supported;
    } catch (const std::exception& error) {
        Log::Error("get korvane thirdpay exception:" + std::string(error.what()));
    }
}
