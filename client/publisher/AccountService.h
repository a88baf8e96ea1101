#pragma once

#include "engine/codec/Xml.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class SceneObject;
class WebRequest;

// The publisher's web service, as all account panels speak to it. Nothing of what is said there may be logged.
namespace AccountService {

// What outlives a run: two preferences, and a password that has another name than that of the game's own login.
constexpr std::string_view SignedInKey = "IsSignInSuccess", UserKey = "User", PasswordKey = "PublisherPassword";

std::string AddressOf(std::string_view path);  // where the settings say that the service is

// The present local time, as requests carry it.
std::string Ticks();

// A request with an account. Its password goes as a digest.
struct SignedRequest {
    std::string Text, Sign;
    std::optional<std::string> Address;  // none while the SDK has no key or no token
};
SignedRequest RequestWith(std::string_view account, std::string_view password, std::string_view path);
// Signed over the text of the latest sign-in.
std::optional<std::string> SignOutAddress(const std::optional<std::string>& signInText);

// Without an address nothing is sent, but for a line in the log.
std::shared_ptr<WebRequest> Send(const std::optional<std::string>& address);
// None, with a line in the log, when the reply can't be read.
std::optional<XmlElement> Read(const WebRequest& reply);
void LogError(const WebRequest& reply);  // if there was one

// "/user/module/ID?action=ACTION" in the browser.
void OpenModule(std::string_view id, std::string_view action);
void OpenTerms();

// A box with what the service has to say. Without a new message it keeps the old one.
void ShowWarning(SceneObject& box, const std::optional<std::string>& message);
void ClearWarning(SceneObject& box);

}  // namespace AccountService
