/*
 * Builds the addresses by which the game talks to the publisher, requests them and turns the
 * replies into orders or log lines. A purchase runs from PaymentController through the panel's
 * PurchaseControl to OpenStore, which either hands the store's address to OpenAddress or fetches
 * an order for the Microsoft Store and gives it to BriskSDKConector. The order's texts later go
 * back to the publisher in MSPurchaseSendReport, or its returnUrl is requested by MSPaymentCanle.
 * GetPage blocks its caller, while the routines wait without blocking.
 */
#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/CreateSign.h"
#include "client/publisher/Md5Hash.h"
#include "client/publisher/URLEncoder.h"
#include "client/publisher/store/BriskSDK.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "client/publisher/store/MicrosoftPayments.h"
#include "client/publisher/store/PayChannel.h"
#include "client/publisher/store/PurchaseControl.h"
#include "client/publisher/store/StoreNavigationCommand.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/codec/Hex.h"
#include "engine/codec/Xml.h"
#include "engine/device/OpenAddress.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/web/HttpText.h"
#include "engine/web/WebRequest.h"

#include <algorithm>

namespace {

// LongestAnswer limits the blocking wait of GetPage and is the fixed part of the wait for a
// report. LongestPause caps the growing pause between two reports.
constexpr float LongestAnswer = 10, LongestPause = 600;  // seconds
constexpr const char* RatingAnswer = "RequestRating!!!";

// Escapes only what no part of an address may contain: "&", "=" and "/" stay.
std::string EscapeUriString(std::string_view text) { return HttpText::Escape(text, "-._~:/?#[]@!$&'()*+,;="); }

// The address of a request about ratings, with the signed-in player. In the signed text, two names have no "=". The service expects that.
std::string RatingAddress(std::string_view path) {
    const std::string address = AccountService::AddressOf(path);
    const std::string &key = BriskSDK::iAppKey, &token = BriskSDKConector::Token, &user = BriskSDKConector::UserId;
    // The second argument of Sign joins the key and the address without its query, so the two
    // rating requests are signed over different texts even for the same player.
    return address + "?token=" + token + "&appkey=" + key + "&customerkey=" + user +
           "&sign=" + CreateSign::Sign("token=" + token + "&appkey" + key + "&customerkey" + user, key + address);
}

std::string TextOf(const std::optional<std::string>& value) { return value.value_or(""); }

// The secret is hashed by itself first, and its hex digest becomes the last field of the text that
// is hashed again. An amount of 6, the currency EUR and the product p1 give
// "microsoft|6|EUR|p1|Succeeded|" and then that digest. The fields are the same unescaped texts
// that ReportAddress sends, so a change to one has to be made in both.
std::string ReportSign(const MicrosoftPurchaseOrderInfo& order) {
    const auto digest = [](const std::string& value) { return BriskSDK::byteToHexStr(Md5Hash().ComputeHash(value)); };
    return digest("microsoft|" + TextOf(order.amount) + "|" + TextOf(order.currencyCode) + "|" + TextOf(order.productId) + "|Succeeded|" +
                  digest(TextOf(order.secretKey)));
}

// The "?" is added here, so notifyUrl is taken to have no query of its own. Only the description
// is escaped; the other texts go in as the publisher sent them. The product's id travels as
// transactionid.
std::string ReportAddress(const MicrosoftPurchaseOrderInfo& order) {
    return TextOf(order.notifyUrl) + "?orderkey=" + TextOf(order.orderKey) + "&transactionid=" + TextOf(order.productId) +
           "&amount=" + TextOf(order.amount) + "&description=" + URLEncoder::Encode(TextOf(order.description)) +
           "&currencycode=" + TextOf(order.currencyCode) + "&status=Succeeded&version=v1&sign=" + ReportSign(order);
}

// Whether the publisher can be told that the order was paid. If not, the player mustn't pay.
bool CanBeReported(const MicrosoftPurchaseOrderInfo& order) try {
    // Builds the whole address just as the report will, so a bad part shows up before any money is
    // spent. The query is tested because a "#" in notifyUrl would turn the appended fields into a
    // fragment, which isn't sent to a server.
    const std::string address = ReportAddress(order);
    return !TextOf(order.orderKey).empty() && IsWebAddress(address) && !WebAddress(address).Query().empty();
} catch (const FormatError&) {
    return false;
}

// Requests an address, or returns null when it isn't one of http or https: some addresses come from the publisher's replies.
std::shared_ptr<WebRequest> Ask(const std::string& address) {
    if (IsWebAddress(address))
        return WebRequest::Get(address);
    DebugLog::Log("The publisher is only asked by http and https.");
    return nullptr;
}

// No request, a failed request and an empty reply all give an empty text. A failure is told apart
// only in the log.
std::string AnswerTo(const std::shared_ptr<WebRequest>& request) {
    if (!request)
        return "";
    if (request->Error().empty())
        return HttpText::Decode(*request->Bytes(), "");  // as UTF-8, whatever encoding the reply names
    DebugLog::Log(request->Error());
    return "";
}

}  // namespace

// Blocks for up to ten seconds, then gives up. Callers treat an empty text as a failure.
std::string BriskSDK::GetPage(const std::string& address) {
    const auto request = Ask(address);
    if (request && !request->Wait(LongestAnswer))
        request->Abort();
    return AnswerTo(request);
}

// With openMicrosoftPay, both the ways to pay and the order are fetched before this returns, one
// after the other, so it can block for about twenty seconds.
void BriskSDK::PaymentController(SceneObject* panel, bool openMicrosoftPay, const std::string& goodsKey, int goodsCount,
                                 const std::optional<std::string>& comment, const std::optional<std::string>& callbackId) {
    const Ref<SceneObject> shown = panel;
    try {
        PurchaseControl& control = shown->Need<PurchaseControl>();
        if (!openMicrosoftPay)
            BriskSDKConector::UIEventMaskBegin();
        // For the Microsoft Store the panel stays hidden: it only serves to run initPurchase.
        shown->SetActive(!openMicrosoftPay);
        control.initPurchase(openMicrosoftPay, goodsKey, goodsCount, comment, callbackId);
    } catch (...) {
        Destroy(panel);  // else it would stay for ever, shown or hidden
        throw;
    }
}

void BriskSDK::OpenStore(const StoreNavigationCommand& command, const PayMethodMode& method) {
    if (!storeUri)
        return;
    const std::string address = AppendCommand(*storeUri, command, method).Absolute();
    // Both tests are needed: a way of type "S" that was picked on a button comes with
    // OpenMicrosoftPay false. While isBuyEnd is false no order is fetched, since
    // MicrosoftPayments::Purchase would turn it down.
    if (!command.OpenMicrosoftPay && method.PaymentType != "S")
        OpenAddress(address);
    else if (MicrosoftPayments::isBuyEnd)
        GetMSOrderResult(address, command.Comment);
}

WebAddress BriskSDK::AppendCommand(const WebAddress& store, const StoreNavigationCommand& command, const PayMethodMode& method) {
    const std::string query = store.Query();
    // Query() includes its "?". No query gets a "?", a bare "?" needs nothing more, and "?a=1"
    // gets "&" before the next field.
    std::string address = store.Text() + (query.empty() ? "?" : query == "?" ? "" : "&");
    if (command.Comment)
        address += "comment=" + EscapeUriString(*command.Comment);
    // An empty callback is left out, but an empty comment is still sent as "comment=". The comment
    // "c" and the callback "b" give "comment=c&callback=b&token=" and so on.
    const bool hasCallback = command.CallbackId && !command.CallbackId->empty();
    if (hasCallback)
        address += "&callback=" + EscapeUriString(*command.CallbackId);
    if (command.Comment || hasCallback)
        address += "&";
    address += "token=" + Token + "&Sign=" + AccountService::Ticks() + "&paymenttype=" + method.PaymentType +
               "&paymentcode=" + method.PaymentCode + "&paymentcountry=" + method.PaymentCountry;
    // The key and the number go together or not at all: a count of 0 also leaves out goodskey.
    if (command.DigitalGoodsKey && !command.DigitalGoodsKey->empty() && command.DigitalGoodsCount() >= 1)
        address += "&goodskey=" + EscapeUriString(*command.DigitalGoodsKey) + "&goodsnum=" + ToText(command.DigitalGoodsCount());
    return WebAddress(address);
}

void BriskSDK::GetMSOrderResult(const std::string& address, const std::optional<std::string>& comment) {
    const std::string reply = GetPage(address);
    if (reply.empty())
        DebugLog::Log("获取微软订单xml失败!");  // "getting the order has failed"
    else
        ParseOrderReply(reply, comment);
}

void BriskSDK::ParseOrderReply(const std::string& reply, const std::optional<std::string>&) {
    const XmlElement root = XmlElement::Parse(reply);
    if (!root.Is("microsoft"))
        throw FormatError("The publisher's answer to an order is about something else");
    const auto read = [&](std::string_view name) { return std::string(Trim(root.NeededChild(name).Text())); };
    const std::string result = read("xmlResult");
    DebugLog::Log(result);
    if (result != "success") {
        DebugLog::Log("创建订单失败.Error::" + root.NeededChild("xmlErrorMsg").Text());  // "the order couldn't be made"
        return;
    }
    const auto order = std::make_shared<MicrosoftPurchaseOrderInfo>();
    try {
        // The order of Texts matters here, with secretKey last. If returnUrl is missing, the six
        // texts before it are filled and secretKey stays unset, so the test below stops the
        // purchase.
        for (const auto& [name, text] : MicrosoftPurchaseOrderInfo::Texts)
            order.get()->*text = read(name);
        DebugLog::Log("orderInfo.productId:" + *order->productId + "orderInfo.orderKey" + *order->orderKey);
    } catch (const FormatError&) {
        DebugLog::Log("Fail:can't get orderInfo!!");
    }
    if (TextOf(order->secretKey).empty())
        return;
    if (CanBeReported(*order))
        BriskSDKConector::MicrosoftPurchase(order);
    else
        DebugLog::LogError("Nothing is bought: the publisher's order has no good notifyUrl or orderKey");
}

// Holds a share of the order for as long as the routine runs. The address is made once, so each
// try sends the same report even if the order changes meanwhile.
Routine BriskSDK::MSPurchaseSendReport(std::shared_ptr<MicrosoftPurchaseOrderInfo> order) {
    DebugLog::Log("MSPurchaseSendReport>>>" + TextOf(order->productId));
    const std::string address = ReportAddress(*order);
    DebugLog::Log("md5Sign:::" + ReportSign(*order));
    DebugLog::Log("MSPurchaseSendReport>>ur::" + address);
    // The pause doubles after each failure: a timeCold of 5 would give 5, 10, 20 and so on up to
    // 320, and then 600 for good. There is no last try.
    for (float pause = BriskSDKConector::_instance->timeCold;; pause = std::min(2 * pause, LongestPause)) {
        const auto request = WebRequest::Get(address);
        // A slow answer gets more time with each try, too.
        co_await Until([request, end = Clock::UnscaledTime() + LongestAnswer + pause] {
            return request->IsDone() || Clock::UnscaledTime() > end;
        });
        // Ends a request that is still running at its deadline, before its outcome is read.
        request->Abort();
        DebugLog::Log("MSPurchaseSendReport>>www::" + AnswerTo(request));
        // Only the absence of an error ends the routine; what the reply says is just logged.
        if (request->Error().empty())
            co_return;
        co_await Until([end = Clock::UnscaledTime() + pause] { return Clock::UnscaledTime() > end; });
    }
}

void BriskSDK::MSPaymentCanle(const MicrosoftPurchaseOrderInfo& order) {
    // A single request without further tries, unlike the report of a paid order. Fetch copies the
    // address, so the order needn't outlive this call.
    StartRoutine(Fetch(order.returnUrl.value_or(""), "MSPurchaseSendReport>>www::"));
}

std::string BriskSDK::byteToHexStr(std::string_view bytes) { return Hex::Encode(bytes); }

// Tells whether a request was started, not what the publisher answered: the answer only reaches
// the log.
bool BriskSDK::IsRatingReview() {
    if (Token.empty())
        return false;
    StartRoutine(Fetch(RatingAddress("/user/isRatingReview"), RatingAnswer));
    return true;
}

void BriskSDK::ShowRatingReview() {
    DebugLog::Log("开始调用好评接口");  // "calling the interface for ratings"
    if (Token.empty())
        return;
    MicrosoftPayments::ShowRatingReview();
    // Read once, right after the library's call returns. Only the exact text "success" is passed
    // on to the publisher.
    const std::string result = MicrosoftPayments::GetRatingResult().value_or("");
    DebugLog::LogError("RatingResult:>>" + result);
    if (result.empty())
        return;
    if (result != "success") {
        DebugLog::LogError("评价失败:" + result);  // "the rating has failed"
        return;
    }
    DebugLog::Log("评价成功");  // "the rating has succeeded"
    StartRoutine(Fetch(RatingAddress("/user/ratingReview"), RatingAnswer));
}

// Takes its texts by value because callers pass temporaries: references to them would dangle once
// the routine is suspended.
Routine BriskSDK::Fetch(std::string address, std::string logged) {
    const auto request = Ask(address);
    if (request)
        co_await request;
    DebugLog::Log(logged + AnswerTo(request));
}
