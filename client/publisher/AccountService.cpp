#include "client/publisher/AccountService.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/publisher/CreateSign.h"
#include "client/publisher/Md5Hash.h"
#include "client/publisher/store/BriskSDK.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/codec/Base64.h"
#include "engine/device/OpenAddress.h"
#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"
#include "engine/web/WebRequest.h"

namespace AccountService {
namespace {

constexpr std::string_view SignOutPath = "/user/signout";

std::string Sign(const std::optional<std::string>& text, std::string_view path) {
    return CreateSign::Sign(text, BriskSDK::iAppKey + AddressOf(path));
}

bool IsReady() { return !BriskSDK::iAppKey.empty() && !BriskSDK::Token.empty(); }

}  // namespace

std::string AddressOf(std::string_view path) { return Client::Client_Config().AccountServiceBaseUrl + std::string(path); }

std::string Ticks() { return ToText(WallClock::Local().Ticks()); }

// The values aren't escaped, except for "%", which the service would take for the beginning of an escaped character. The clock is read
// once for the signature and once more for the address: the service expects that.
SignedRequest RequestWith(std::string_view account, std::string_view password, std::string_view path) {
    const std::string query = "account=" + std::string(account) + "&password=" + Base64::Encode(Md5Hash().ComputeHash(password)) +
                              "&token=" + BriskSDK::Token + "&appkey=" + BriskSDK::iAppKey + "&_=";
    SignedRequest request;
    request.Text = query + Ticks();
    request.Sign = Sign(request.Text, path);
    if (IsReady())
        request.Address = AddressOf(path) + "?" + Replace(query, "%", "%25") + Ticks() + "&sign=" + request.Sign;
    return request;
}

std::optional<std::string> SignOutAddress(const std::optional<std::string>& signInText) {
    if (!IsReady())
        return {};
    return AddressOf(SignOutPath) + "?token=" + BriskSDK::Token + "&appkey=" + BriskSDK::iAppKey + "&_=" + Ticks() +
           "&sign=" + Sign(signInText, SignOutPath);
}

std::shared_ptr<WebRequest> Send(const std::optional<std::string>& address) {
    if (address && !Client::Client_Config().AccountServiceBaseUrl.empty())
        return WebRequest::Get(*address);
    DebugLog::LogWarning("Nothing is sent to the account service before the SDK has started.");
    return nullptr;
}

std::optional<XmlElement> Read(const WebRequest& reply) try { return XmlElement::Parse(reply.Text()); } catch (const FormatError& error) {
    DebugLog::LogWarningFormat("The account service can't be understood: {0}", reply.Error().empty() ? error.what() : reply.Error());
    return {};
}

void LogError(const WebRequest& reply) {
    if (!reply.Error().empty())
        DebugLog::LogWarning(reply.Error());
}

void OpenModule(std::string_view id, std::string_view action) {
    OpenAddress(AddressOf("/user/module/") + std::string(id) + "?action=" + std::string(action));
}

void OpenTerms() { OpenModule(Client::Client_Config().ClauseModuleId, "clause"); }

void ShowWarning(SceneObject& box, const std::optional<std::string>& message) {
    box.SetActive(true);
    if (Text* const label = message ? box.GetComponentInChildren<Text>() : nullptr)
        label->SetText(*message);
}

void ClearWarning(SceneObject& box) {
    ShowWarning(box, "");  // a text is only found in a box that is active
    box.SetActive(false);
}

}  // namespace AccountService
