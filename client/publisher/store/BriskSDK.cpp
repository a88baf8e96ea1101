/*
 * Signs the SDK in at the publisher's web service and keeps what it answers. InitGame builds a
 * signed address, and the routine RequestInit fetches it, has ParseInitialize take the store's
 * address and the token from the XML reply, and then fires brisksdkInitSuccessEvent. The store's
 * address and the token are static, so they don't depend on which BriskSDK object made the
 * request, while the address and signature of the request belong to the object.
 */
#include "client/publisher/store/BriskSDK.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/CreateSign.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "client/publisher/store/PayChannel.h"
#include "client/publisher/store/StoreNavigationCommand.h"
#include "engine/codec/Base64.h"
#include "engine/codec/Xml.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/web/WebRequest.h"

namespace {

constexpr std::string_view InitPath = "/init";

BriskSDK* MakeDetached() {
    auto* const instance = new BriskSDK;
    ObjectTable::Own(*instance);  // else it would be destroyed as soon as a script releases it
    return instance;
}

}  // namespace

Ref<BriskSDK> BriskSDK::_Instance = MakeDetached();

void BriskSDK::OnCreated() {
    _Instance = this;
    GetSceneObject().KeepAcrossLoads();
}

void BriskSDK::InitGame() {
    osName = Device::Profile().Type;
    // The query ends in "&_" without "=", since the time is appended in two ways. With the time
    // 123, the signed text ends in "&_123", but the address has "&_=123&sign=" and the signature.
    const std::string query =
        "viewwidth=800&viewheight=480&scalefactor=1&key=" + appKey + "&deviceid=" + Device::Profile().UniqueId +
        "&sdkversion=1.0.0.0&osname=" + osName + "&osversion=" + osVersion + "&appversion=" + appVersion + "&appurl=" + appUrl +
        "&appplatformversion=10&devicename=" + osName +
        "&devicefirmwareversion=&devicehardwareversion=&devicemanufacturer="
        "&advertisingid=&tickcount=&isdebug=False&region=&language=" +
        language + "&_";
    // Taken once and used twice: the signature only fits an address with the same time.
    const std::string time = AccountService::Ticks();
    const std::string address = AccountService::AddressOf(InitPath);
    // What is signed has no "=" before the time. The service expects that.
    sign = CreateSign::Sign(query + time, appKey + address);
    initUrl = address + "?" + query + "=" + time + "&sign=" + sign;
    iAppKey = appKey;
    StartRoutine(RequestInit());
    IsSignInSuccess = Preferences::GetInt(AccountService::SignedInKey);
}

Routine BriskSDK::RequestInit() {
    const auto request = WebRequest::Get(initUrl);
    co_await request;
    // An error ends the start here: the event isn't fired, and storeUri and Token keep their
    // values.
    if (!request->Error().empty())
        co_return;
    // Comes before the event, so that its listeners find the new Token. If the reply can't be
    // parsed, the exception skips the event too.
    ParseInitialize(request->Text());
    BriskSDKConector::brisksdkInitSuccessEvent();
}

void BriskSDK::ParseInitialize(const std::string& reply) {
    const XmlElement root = XmlElement::Parse(reply);
    storeUri = WebAddress(root.NeededChild("Payment").NeededAttribute("Url"));
    Token = root.NeededChild("Token").NeededAttribute("Id");
    DebugLog::Log("StoreUri:" + storeUri->Text());
}

std::string BriskSDK::Base64Encode(const std::string& text) { return Base64::Encode(text); }

const Class<BriskSDK> BriskSDK::s_Class("OrvelloGames.BriskSDK", [](Builder<BriskSDK>& c) {
    c.Base<Behaviour>();
    c.Saved("appKey", &BriskSDK::appKey);
    c.Saved("osName", &BriskSDK::osName);          // overwritten by InitGame
    c.Saved("osVersion", &BriskSDK::osVersion);    // sent to the publisher's service at the start
    c.Saved("appVersion", &BriskSDK::appVersion);  // sent to the publisher's service at the start
    c.Saved("appUrl", &BriskSDK::appUrl);          // sent to the publisher's service at the start
    c.Saved("language", &BriskSDK::language);      // sent to the publisher's service at the start
    c.Variable("_Instance", &_Instance);
    // Not among the saved values: each InitGame reads it from the preferences.
    c.Variable("IsSignInSuccess", &BriskSDK::IsSignInSuccess);
    c.Function("InitGame", &BriskSDK::InitGame);
    c.Function("OpenStore", &BriskSDK::OpenStore);
    c.Function("IsRatingReview", &BriskSDK::IsRatingReview);
    c.Function("ShowRatingReview", &BriskSDK::ShowRatingReview);
    c.Function("Base64Encode", &BriskSDK::Base64Encode);
});
