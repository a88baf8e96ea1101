#pragma once

#include "engine/base/Json.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A service that the phone's platform or the game's publisher offers. The game calls its methods by their names. For
// the main thread only, except for Answer.
class PlatformService {
public:
    static PlatformService& Activity();    // login, payments, reports of game data, leaving the game
    static PlatformService& CrashAgent();
    static PlatformService& Analytics();
    static PlatformService& Push();

    // From now on, the server at this address answers the calls to Activity; see AccountService.
    static void ReachAccountsAt(std::string address);
    // Whether players log in with an account of the platform, which needs ReachAccountsAt. Else they have a name and a
    // password for the game itself.
    static bool HasAccounts();

    virtual ~PlatformService() = default;

    // Calls a method. Returns a text for those methods that have a result at once, else std::nullopt. Throws a
    // std::runtime_error when the service has no such method, or the method takes other arguments.
    virtual std::optional<std::string> Call(std::string_view method, const std::vector<Json>& arguments = {}) = 0;

    // Like Call, for what mustn't happen twice, such as a payment: the call is never repeated, and has no time-out once the
    // server is reached. The Outcome must not be empty. Only AccountService calls it: with true just before the game gets
    // the answer to this call, or with false when the call has failed (no connection, an HTTP error or an unreadable reply), and
    // no answer will come.
    using Outcome = std::function<void(bool isAnswered)>;
    virtual void CallOnce(std::string_view method, const std::vector<Json>& arguments, Outcome) { Call(method, arguments); }

    // Tells the game the result of an earlier call: before the next frame, calls `method`, with the text, on the active
    // scene object with the name `object` (SceneObject::SendMessage). For any thread.
    static void Answer(std::string object, std::string method, std::string text);
};
