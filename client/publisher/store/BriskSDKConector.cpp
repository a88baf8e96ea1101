/*
 * Starts the SDK, signs the player in, and takes each Microsoft Store order through two steps.
 * MicrosoftPurchase begins an order and keeps it in PaidOrders; PollStoreResults then asks for the
 * result of the purchase and, after Fulfil, for that of the report to the store. At last
 * OnPurchaseReported tells the publisher and forgets the order. The flags and the current order
 * are shared through MicrosoftPayments, so one order at a time is followed. A kept order with a
 * Fulfilment id still has to be reported to the store; one without it only to the publisher.
 */
#include "client/publisher/store/BriskSDKConector.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/SignInControl.h"
#include "client/publisher/store/BriskSDK.h"
#include "client/publisher/store/MicrosoftPayments.h"
#include "client/publisher/store/PaidOrders.h"
#include "engine/base/Text.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/Preferences.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

#include <span>

using AccountService::PasswordKey, AccountService::SignedInKey, AccountService::UserKey;

namespace {

// What to log for a status of the store.
struct Failure {
    std::string_view Status, Text;
};
// Step_1 is the purchase, Step_2 the report to the store that follows it. The texts say: not
// purchased, network error, error of Microsoft's payment service.
constexpr Failure PurchaseFailures[] = {
    {"NotPurchased", "Step_1:没有购买"},
    {"NetworkError", "Step_1:网络错误"},
    {"ServerError", "Step_1:微软支付服务错误"},
};
// The first text says that the store has too little left and the report failed. TakeReportResult
// compares the same status names, so change them together.
constexpr Failure ReportFailures[] = {
    {"InsufficentQuantity", "Step_2:商店剩余数量不足，报告失败"},
    {"NetworkError", "Step_2:网络错误"},
    {"ServerError", "Step_2:微软支付服务错误"},
};

// Logs the text of the first entry with exactly this status. Without one, the status itself is
// appended to the text for unknown errors, so that it can be read in the log.
void LogFailure(std::span<const Failure> failures, const std::string& status, const std::string& unknown) {
    for (const Failure& failure : failures)
        if (failure.Status == status)
            return DebugLog::LogError(failure.Text);
    DebugLog::LogError(unknown + status);
}

}  // namespace

// --- Start and sign-in ---

void BriskSDKConector::OnCreated() {
    // The listeners are added here and not in OnStarted, because BriskInit, called there, leads to
    // the first of these events.
    brisksdkInitSuccessEvent.Add(&BriskSDKConector::OnSDKInitSuccess);
    loginResultEvent.Add(&BriskSDKConector::OnLoginResult);
    enterGameEvent.Add(&BriskSDKConector::OnEnterGame);
    brisksdk = GetSceneObject().GetComponent<BriskSDK>();
    GetTransform().SetPosition({});
    _instance = this;
    GetSceneObject().KeepAcrossLoads();
}

void BriskSDKConector::OnStarted() {
    uiCanvas->KeepAcrossLoads();
    uiCanvas->SetActive(true);  // its scene may have been loaded hidden, and may never be shown
    BriskInit();
    // Orders that only the publisher has to hear of all go on at once. Of those still to be
    // reported to the store, at most one does, since GoOnWith clears isBuyEnd; the others stay
    // kept for a later start.
    for (const auto& order : PaidOrders::All())
        GoOnWith(order);
}

void BriskSDKConector::BriskInit() { BriskSDK::_Instance->InitGame(); }

void BriskSDKConector::OnSDKInitSuccess() {
    sdkInitSuccess = true;
    DebugLog::Log("BriskSDK init Sucessed");
}

void BriskSDKConector::OnLoginResult(std::string userId, std::string token) {
    UserId = userId;
    Token = token;
    DebugLog::Log("LoginResultSuccess");
    DebugLog::Log("userID=" + userId);
}

void BriskSDKConector::OnEnterGame() { DebugLog::Log("进入游戏！"); }  // "entering the game"

void BriskSDKConector::BriskLogin() {
    if (!sdkInitSuccess)
        return;
    _instance->SignInObj->Need<SignInControl>();  // without it, nothing would close the panel and call UIEventMaskEnd
    UIEventMaskBegin();
    // TryStoredSignIn has opened a panel of its own when it returns true, so one call opens one
    // panel.
    if (!_instance->TryStoredSignIn())
        CreateSignInPanel();
}

// Signs the remembered account in again: the service forgets a sign-in when the game ends. This begins with a sign-out. Once the service
// has confirmed that, OnSecondLogin signs in.
bool BriskSDKConector::TryStoredSignIn() {
    if (Preferences::GetInt(SignedInKey) != 1)
        return false;
    BriskSDK::_Instance->IsSignInSuccess = 0;
    SignInControl& panel = CreateSignInPanel();
    // Signs in on this panel: another one may be open, and may close earlier.
    secondLoginEvent.Add({&panel, [own = Ref(&panel)] { OnSecondLogin(*own); }});
    // Copied before the sign-out, because OnSecondLogin signs in with these copies and writes them
    // back.
    BriskSDK::_user = Preferences::GetText(UserKey);
    BriskSDK::_password = CredentialStore::Get(PasswordKey);
    // Comes last, so that the listener and the copies are in place when the service answers.
    panel.SignOutAsync();
    return true;
}

void BriskSDKConector::OnSecondLogin(SignInControl& panel) {
    // Without a completed sign-out, the listener stays and waits for the next event.
    if (Preferences::GetInt(SignedInKey) != 0)
        return;
    // Otherwise a later sign-out, such as a switch to another account, would sign this one in
    // again.
    secondLoginEvent = nullptr;
    DebugLog::Log(Preferences::GetText(UserKey) + "***");
    panel.SignInAsync(BriskSDK::_user, BriskSDK::_password);
    // Doesn't wait for the reply: from here on the account counts as remembered, and
    // TryStoredSignIn would take it up again.
    Preferences::SetText(UserKey, BriskSDK::_user);
    CredentialStore::Set(PasswordKey, BriskSDK::_password);
    Preferences::SetInt(SignedInKey, 1);
}

SignInControl& BriskSDKConector::CreateSignInPanel() {
    signInPanel = CreatePrefab(SignInObj.Get(), uiCanvas.Get());
    return signInPanel->Need<SignInControl>();
}

// --- Purchases ---

void BriskSDKConector::Payment(const std::string& goodsKey, const std::string& productId, bool openMicrosoftPay, int goodsCount,
                               const std::optional<std::string>& comment, const std::optional<std::string>& callbackId) {
    DebugLog::Log("2020/01/13 DEBUG 支付 Payment —— 微软支付商品id productId: " + productId);
    // Has to come before the panel: MicrosoftPurchase finds the store's id through this entry, and
    // with openMicrosoftPay it may be needed at once.
    RegisterMSGoodsKey(goodsKey, productId);
    SceneObject* const panel = CreatePrefab(purchaseObj.Get(), uiCanvas.Get());
    BriskSDK::PaymentController(panel, openMicrosoftPay, goodsKey, goodsCount, comment, callbackId);
}

// Call this once per order. Afterwards productId holds the store's id, and a second call would
// look that up as if it were a key of the publisher.
void BriskSDKConector::MicrosoftPurchase(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order) {
    order->productId = GetMSGoodsKey(order->productId.value_or(""));
    if (order->productId->empty()) {
        DebugLog::LogError("BriskGoodsKey was not found!!");
        return;
    }
    DebugLog::Log("BriskGoodsKey::" + *order->productId);
    if (!MicrosoftPayments::Purchase(order))
        return;
    // The player may have paid, and the game may end, before the store says so.
    order->Fulfilment = TrackingId::New();
    // Kept with its Fulfilment id, so that after a restart GoOnWith turns to the store first.
    // Without the id, the order would count as already accepted there.
    PaidOrders::Keep(*order);
}

void BriskSDKConector::PollStoreResults() {
    if (!MicrosoftPayments::timeBegin)
        return;
    // Unscaled time goes on while the game is paused or slowed down. With timeCold 3 and frames of
    // 0.5 seconds, every sixth frame asks the store.
    timeElapsed += Clock::UnscaledDeltaTime();
    if (timeElapsed < timeCold)
        return;
    timeElapsed = 0;
    if (MicrosoftPayments::waitPurchaseResult)
        TakePurchaseResult();
    // Not an "else": after a paid purchase, Fulfil has just set waitReportResult, and the first
    // look at the report's result follows in the same frame.
    if (MicrosoftPayments::waitReportResult)
        TakeReportResult();
}

void BriskSDKConector::TakePurchaseResult() {
    const std::string status = MicrosoftPayments::GetPurchaseResult().value_or("");
    DebugLog::LogError("payResult_Step_1:>>" + status);
    // No answer yet. The flags stay as they are, so the next round asks again.
    if (status.empty())
        return;
    MicrosoftPayments::ResetPurchaseResult();
    MicrosoftPayments::waitPurchaseResult = false;
    const auto order = MicrosoftPayments::msOrderInfo;
    if (status == "Succeeded") {
        DebugLog::Log("Step_1:支付成功");
        DebugLog::Log("2020/01/13 DEBUG 支付成功 Payment —— msOrderInfo.productId" + order->productId.value_or(""));
    } else if (status == "AlreadyPurchased") {
        // Treated as paid: the order goes on to Fulfil just as after "Succeeded".
        DebugLog::Log("Step_1:已经支付过，支付成功");
        DebugLog::LogError("Step_1:已经购买过，无法继续购买");
    } else {
        // Every other status, even an unknown one, counts as not paid. Polling stops, and the
        // order is dropped.
        LogFailure(PurchaseFailures, status, "Step_1:微软支付未知错误:");
        MicrosoftPayments::timeBegin = false;
        OnPurchaseFailed(*order);
        return;
    }
    Fulfil(order);
}

// However often an order is reported to the store, it counts once, by its Fulfilment id.
void BriskSDKConector::Fulfil(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order) {
    // The order needs its Fulfilment id here, or value() throws. MicrosoftPurchase sets it, and
    // GoOnWith checks for it.
    MicrosoftPayments::ReportConsumableFulfillment(order->productId, 1, order->Fulfilment.value());
    MicrosoftPayments::waitReportResult = true;
}

void BriskSDKConector::TakeReportResult() {
    const std::string status = MicrosoftPayments::GetReportResult().value_or("");
    DebugLog::LogError("ReportResult_Step_2:>>" + status);
    if (status.empty())
        return;
    const auto order = MicrosoftPayments::msOrderInfo;
    MicrosoftPayments::ResetReportResult();
    if (status == "Succeeded") {
        DebugLog::LogError("Step_2:支付完成,可以开始下次支付");
        // Saved without the id before the publisher is told. If the game ends in between, the next
        // start repeats only the report to the publisher.
        order->Fulfilment.reset();
        PaidOrders::Keep(*order);
        StartRoutine(OnPurchaseReported(order));
    } else {
        LogFailure(ReportFailures, status, "Step_2:微软支付未知错误:");
        // Tries again with the same id. The return skips the end of the method, so timeBegin stays
        // true and the result is asked for every timeCold seconds, without a limit on the
        // attempts.
        if (status == "NetworkError" || status == "ServerError")
            return Fulfil(order);
        // Forgetting and keeping again moves the order to the end. With A and B waiting for the
        // store and an unknown answer for A, the next start takes up B first.
        PaidOrders::Forget(*order);
        if (status != "InsufficentQuantity")  // an unknown answer: the next start asks again, after all other orders
            PaidOrders::Keep(*order);
    }
    // The store is done with this order. The next purchase needn't wait for OnPurchaseReported,
    // which may still be trying to reach the publisher.
    MicrosoftPayments::timeBegin = false;
    MicrosoftPayments::waitReportResult = false;
    MicrosoftPayments::isBuyEnd = true;
}

// Takes the pointer by value, so that the order lives as long as the routine waits. It is
// forgotten only after the publisher's report has succeeded; until then, a restart finds it again.
Routine BriskSDKConector::OnPurchaseReported(std::shared_ptr<MicrosoftPurchaseOrderInfo> order) {
    co_await brisksdk->MSPurchaseSendReport(order);
    PaidOrders::Forget(*order);
    DebugLog::Log("PayResultSuccess");
}

// Continues an order of an earlier run, which ended too soon. If the player hasn't paid, the store has nothing to fulfil.
void BriskSDKConector::GoOnWith(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order) {
    if (!order->Fulfilment) {
        StartRoutine(OnPurchaseReported(order));
    } else if (MicrosoftPayments::isBuyEnd) {
        Fulfil(order);
        // TakeReportResult reads the order from msOrderInfo, and PollStoreResults does nothing
        // without timeBegin. The purchase itself isn't asked about again, only the report.
        MicrosoftPayments::msOrderInfo = order;
        MicrosoftPayments::isBuyEnd = false;
        MicrosoftPayments::timeBegin = true;
    }
}

void BriskSDKConector::OnPurchaseFailed(const MicrosoftPurchaseOrderInfo& order) {
    PaidOrders::Forget(order);
    brisksdk->MSPaymentCanle(order);
    MicrosoftPayments::isBuyEnd = true;
    // Logged for every failed purchase, a network error included, and not only when the player
    // cancels.
    DebugLog::Log("User Cancel Pay");
}

// --- What the SDK's parts share ---

void BriskSDKConector::RegisterMSGoodsKey(const std::string& goodsKey, const std::string& productId) {
    // After "gems" with "A1", a call for "gems" with "B2" changes nothing: GetMSGoodsKey still
    // returns "A1".
    msGoodsKeys.try_emplace(goodsKey, productId);
}

std::string BriskSDKConector::GetMSGoodsKey(const std::string& goodsKey) {
    const auto found = msGoodsKeys.find(goodsKey);
    DebugLog::Log(ToText(found != msGoodsKeys.end()));
    return found == msGoodsKeys.end() ? "" : found->second;
}

SceneObject* BriskSDKConector::CreatePrefab(const SceneObject* prefab, SceneObject* parent) {
    SceneObject* const copy = SceneObject::Copy(prefab, &Ref(parent)->GetTransform());
    Transform& place = Ref(copy)->GetTransform();
    place.SetLocalPosition({});
    place.SetLocalScale({1, 1, 1});
    place.SetLocalEulerAngles({});
    // A template without a RectTransform only gets the neutral position, scale and rotation above.
    if (RectTransform* const rect = RectTransform::Of(&place)) {
        rect->SetPivot({0.5f, 0.5f});
        // The anchors are the parent's opposite corners, and the size delta is added to the
        // distance between them. In a parent of 800 by 480, a delta of zero makes the copy 800 by
        // 480.
        rect->SetAnchors({0, 0}, {1, 1});
        rect->SetSizeDelta({});
        rect->SetAnchoredPosition3D({});
    }
    return copy;
}

const Class<BriskSDKConector> BriskSDKConector::s_Class("BriskSDKConector", [](Builder<BriskSDKConector>& c) {
    c.Base<Behaviour>();
    c.Field("uiCanvas", &BriskSDKConector::uiCanvas);
    c.Field("SignInObj", &BriskSDKConector::SignInObj);      // the template of the sign-in panel, which has a SignInControl
    c.Field("purchaseObj", &BriskSDKConector::purchaseObj);  // the template of the panel PurchaseControl
    c.Field("timeCold", &BriskSDKConector::timeCold);
    c.Variable("_instance", &_instance);
    c.Variable("brisksdk", &brisksdk);
    c.Variable("sdkInitSuccess", &sdkInitSuccess);
    c.Variable("brisksdkInitSuccessEvent", &brisksdkInitSuccessEvent);
    c.Variable("secondLoginEvent", &secondLoginEvent);
    c.Variable("loginResultEvent", &loginResultEvent);
    c.Variable("enterGameEvent", &enterGameEvent);
    c.Variable("UIMasking", &UIMasking);
    c.Variable("UserId", &UserId);
    c.Variable("Token", &Token);
    c.Function("UIEventMaskBegin", &BriskSDKConector::UIEventMaskBegin);
    c.Function("UIEventMaskEnd", &BriskSDKConector::UIEventMaskEnd);
    c.Function("GetMSGoodsKey", &BriskSDKConector::GetMSGoodsKey);
    c.Function("CreatePrefab", &BriskSDKConector::CreatePrefab);
    c.Function("BriskInit", &BriskSDKConector::BriskInit);
    c.Function("BriskLogin", &BriskSDKConector::BriskLogin);
    // The default is for the last parameter, callbackId. MicrosoftPurchase isn't registered here,
    // and neither is RegisterMSGoodsKey: Payment is the way in for both.
    c.Function("Payment", &BriskSDKConector::Payment, Defaults(nullptr));
});
