#pragma once

#include "engine/codec/Xml.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class SceneObject;
class WebRequest;

// How all account panels talk to the publisher's web service. Requests and replies contain credentials: don't log them.
namespace AccountService {

// Keys of what is kept between runs: two preferences, and a password in the CredentialStore, where the game's own login uses another key.
constexpr std::string_view SignedInKey = "IsSignInSuccess", UserKey = "User", PasswordKey = "PublisherPassword";

std::string AddressOf(std::string_view path);  // the service's address from the settings, and the path

// The present local time, as requests carry it.
std::string Ticks();

// A request with an account. It contains the password as an MD5 digest.
struct SignedRequest {
    std::string Text, Sign;
    std::optional<std::string> Address;  // nullopt while the SDK has no key or no token
};
SignedRequest RequestWith(std::string_view account, std::string_view password, std::string_view path);
// The signature is made from the text of the latest sign-in. Returns nullopt while the SDK has no key or no token.
std::optional<std::string> SignOutAddress(const std::optional<std::string>& signInText);

// Returns null, and logs a warning, when there is no address, or no AccountServiceBaseUrl in the settings.
std::shared_ptr<WebRequest> Send(const std::optional<std::string>& address);
// Returns nullopt, and logs a warning, when the reply can't be read.
std::optional<XmlElement> Read(const WebRequest& reply);
void LogError(const WebRequest& reply);  // logs the request's error, if there was one

// Opens "/user/module/ID?action=ACTION" in the browser.
void OpenModule(std::string_view id, std::string_view action);
void OpenTerms();

// Shows the box with the service's message. Without a message, the box keeps its text.
void ShowWarning(SceneObject& box, const std::optional<std::string>& message);
void ClearWarning(SceneObject& box);

}  // namespace AccountService
