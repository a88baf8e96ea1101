/*
 * Forwards logins, payments and reports to the platform's activity and turns its answers into
 * changes of SDKManager's static state. A request returns without its result; OnWenkSDKEvent later
 * reads the answer into a record, takes the result code from it and passes both on by type. The
 * handlers then set flags, keep or drop the credentials, and run the login or payment callback
 * that SDKManager holds. These callbacks and flags must therefore be in place before the request
 * is made.
 */
#include "client/sdk/WenkSDKMgr.h"

#include "client/config/json/JsonManager.h"
#include "client/framework/DebugLog.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Errors.h"
#include "engine/object/Class.h"
#include "engine/platform/PlatformService.h"

#include <utility>

namespace {

// TallyoMgr::SetEvent uses the same id for a confirmed payment, and both read "game_order_id".
constexpr int PURCHASE_EVENT_ID = 10004;

using EventType = WenkSDKMgr::WenkEventType;
using Members = OrderedMap<std::string, Json>;

// Throws for null as well as for a missing member, so that no purchase is reported with a gap.
std::string TextOf(const Members& event, std::string_view name) {
    const auto member = event.find(name);
    if (member == event.end() || member->second.IsNull())
        throw KeyError("A purchase event has no \"" + std::string(name) + "\".");
    return member->second.TextForm();
}

Json TextOrNull(const std::optional<std::string>& text) { return text ? Json(*text) : Json(); }

}  // namespace

WenkSDKMgr& WenkSDKMgr::Inst() {
    static WenkSDKMgr instance;
    return instance;
}

void WenkSDKMgr::Init() { PlatformService::Activity().Call("InitSDK"); }
void WenkSDKMgr::Login() { PlatformService::Activity().Call("Login"); }
void WenkSDKMgr::Logout() { PlatformService::Activity().Call("Logout"); }
void WenkSDKMgr::SwitchAccount() { PlatformService::Activity().Call("SwitchAccount"); }
// The callback is copied when the order is made, so SDKManager::payCallback has to be set before
// this call.
void WenkSDKMgr::PayItem(const WenkBaseData& order) {
    // Several orders may be under way, but there is only one payCallback. Just before the answer to this order arrives, `hear` sets
    // payCallback to the function that came with this order.
    const auto hear = [callback = SDKManager::payCallback](bool isAnswered) {
        SDKManager::payCallback = callback;
        // Without an answer, no Pay event follows to call OnPay, so the failure is reported here.
        // Otherwise the event brings the real result code.
        if (!isAnswered)
            OnPay(SdkResultCode::PAY_FAILURE);
    };
    PlatformService::Activity().CallOnce("PayItem", {order.DataToString()}, hear);
}
void WenkSDKMgr::UploadGameInfo(const WenkBaseData& report) { PlatformService::Activity().Call("SubmitGameData", {report.DataToString()}); }
void WenkSDKMgr::ExitGame() { PlatformService::Activity().Call("ExitGame"); }
void WenkSDKMgr::QuitGame() { PlatformService::Activity().Call("QuitGame"); }
void WenkSDKMgr::OnExitGame() { PlatformService::Activity().Call("OnExitGame", {""}); }
void WenkSDKMgr::ShowToolBar(bool shown) { PlatformService::Activity().Call("ShowToolBar", {shown}); }
void WenkSDKMgr::GetVipInfo(std::string_view text) { PlatformService::Activity().Call("CallAnyFunction", {"GetVipInfo", text}); }
// Unlike a login, this gets its result directly from the call, which BuildLoginInfo relies on.
std::optional<std::string> WenkSDKMgr::GetChannel() { return PlatformService::Activity().Call("GetChannel"); }
std::optional<std::string> WenkSDKMgr::GetSdkVersion() { return PlatformService::Activity().Call("GetVersion"); }

void WenkSDKMgr::LogEvents(std::string_view eventId, std::string_view eventJson) {
    if (eventId != ToText(PURCHASE_EVENT_ID))
        return;
    WenkBaseData report;  // takes the next "data_ins_key" even if nothing is reported
    report.SetData(AttrName::DATA_TYPE, GAME_PURCHASE);
    const auto event = JsonManager::DeserializeWithDigits<Members>(eventJson);
    // An event without a price is ignored silently. Once there is a price, a missing name or order
    // id throws before UploadGameInfo, so no partial report is sent.
    if (!event || !event->contains("price"))
        return;
    report.SetData(AttrName::REAL_PRICE, TextOf(*event, "price"));
    report.SetData(AttrName::ITEM_NAME, TextOf(*event, "item_name"));
    report.SetData(AttrName::BILL_NUMBER, TextOf(*event, "game_order_id"));
    // Optional, but if it is there it mustn't be null, or TextOf throws.
    if (event->contains("pay_type"))
        report.SetData(AttrName::PAY_TYPE, TextOf(*event, "pay_type"));
    UploadGameInfo(report);
}

void WenkSDKMgr::LogEventsByDataType(std::string_view dataType) {
    WenkBaseData report;
    report.SetData(AttrName::DATA_TYPE, dataType);
    UploadGameInfo(report);
}

void WenkSDKMgr::OnWenkSDKEvent(WenkEventType type, std::string_view answerJson) {
    // Logs only the type: the answer may contain credentials.
    DebugLog::Log("OnWenkSDKEvent--->eventType:" + ToText(type));

    WenkBaseData answer;
    int resultCode = 0;
    try {
        answer.StringToData(answerJson);
        // Read for every type, so even a VipInfo or ExitGame answer, which is otherwise ignored,
        // throws without a result code.
        resultCode = answer.GetInt(AttrName::RESULT_CODE);
    } catch (const std::exception&) {
        // Else the caller of a login that is under way would wait for ever.
        if (type == WenkEventType::Login || (type == WenkEventType::Init && std::exchange(SDKManager::isInitRetry, false)))
            SDKManager::Instance().InvokeLoginFailCallback();
        // The caller still gets the original exception after the waiting login has been told.
        throw;
    }
    const bool isSuccess = resultCode == SdkResultCode::SUCCESS;

    switch (type) {
    case WenkEventType::Init: return OnInit(answer, isSuccess);
    case WenkEventType::Login: return OnLogin(answer, isSuccess);
    case WenkEventType::Logout: return OnLogout(isSuccess);
    case WenkEventType::Relogin:
        // isSwitchAcc tells success from failure; hasReceiveRelogin only says that an answer has
        // come. After a failure the credentials stay, since the account hasn't changed.
        SDKManager::isSwitchAcc = isSuccess;
        SDKManager::hasReceiveRelogin = true;
        if (isSuccess)
            SDKManager::loginSDKCBInfo.reset();  // the credentials belong to the former account
        return;
    case WenkEventType::Pay: return OnPay(resultCode);
    case WenkEventType::VipInfo:
    case WenkEventType::ExitGame: return;
    }
}

void WenkSDKMgr::OnInit(const WenkBaseData& answer, bool isSuccess) {
    SDKManager::isInitSucc = isSuccess;
    // Copied after a failure too. GetData gives an empty text for a missing key, which then
    // overwrites the former value. This comes before the login below, so that Login() finds the
    // new configuration.
    for (const std::string_view key : {AttrName::APP_ID, AttrName::CHANNEL_ID, AttrName::EXTRA_PARAMS})
        SDKManager::platformConfig.SetData(key, answer.GetData(key));

    // Continues a login that was requested before the platform was ready.
    if (!std::exchange(SDKManager::isInitRetry, false))
        return;
    if (isSuccess)
        SDKManager::Instance().Login();
    else
        SDKManager::Instance().InvokeLoginFailCallback();
}

void WenkSDKMgr::OnLogin(const WenkBaseData& answer, bool isSuccess) {
    if (!isSuccess)
        return SDKManager::Instance().InvokeLoginFailCallback();
    // Stored before the callback runs, so that the callback can read it. Taking the callback out
    // also marks the login as finished: OnLogout takes a callback that is still there for a login
    // under way.
    SDKManager::loginSDKCBInfo = BuildLoginInfo(answer);
    // Taken out first: the callback may begin another login, with a callback of its own.
    std::exchange(SDKManager::_loginCallback, {})();
}

// Builds the text that is kept as the credentials. User and session come from the answer, where a
// missing value becomes an empty text; channel and version are asked from the platform now and
// become null if missing. The channel is stored under "data".
std::string WenkSDKMgr::BuildLoginInfo(const WenkBaseData& answer) {
    Json info = Json::Object();
    info.Set("id", answer.GetData(AttrName::USER_ID));
    info.Set("token", answer.GetData(AttrName::SESSION_ID));
    info.Set("data", TextOrNull(GetChannel()));
    info.Set("version", TextOrNull(GetSdkVersion()));
    return JsonManager::Serialize(info);
}

void WenkSDKMgr::OnLogout(bool isSuccess) {
    // While a login is under way, nobody is logged in: this is the late answer to an earlier logout.
    if (SDKManager::_loginCallback) {
        // Only this flag is reset; the credentials and the logout results stay untouched, so that
        // the late answer can't disturb the new login.
        SDKManager::logoutDoNotNeedRep = false;
        return;
    }
    SDKManager::loginSDKCBInfo.reset();
    // In this case the SDK is initialized again and the logout flags aren't changed. Otherwise
    // both flags get the result, so a failed logout sets them to false.
    if (SDKManager::logoutDoNotNeedRep)
        SDKManager::Instance().Initialize();
    else
        SDKManager::hasLogout = SDKManager::isLogoutSucc = isSuccess;
}

// Reduces the result code to three values for the callback: 100 becomes 0, 502 becomes 2, and
// anything else, such as 501 or 503, becomes 1.
void WenkSDKMgr::OnPay(int resultCode) {
    const bool isCancelled = resultCode == SdkResultCode::PAY_CANCEL;
    SDKManager::payCallback(resultCode == SdkResultCode::SUCCESS ? 0 : isCancelled ? 2 : 1);
}

const Class<EventType> s_EventTypeClass("WenkSDKMgr.WenkEventType");
