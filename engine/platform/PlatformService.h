#pragma once

#include "engine/base/Json.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the phone's platform and its publisher offer to the game, each reached by names of methods. Main thread only,
// except for Answer.
class PlatformService {
public:
    static PlatformService& Activity();    // login, payments, reports of game data, the way out
    static PlatformService& CrashAgent();
    static PlatformService& Analytics();
    static PlatformService& Push();
    static PlatformService& LogViewer();

    // A server that answers for the activity from now on, by its address (AccountService).
    static void ReachAccountsAt(std::string address);
    // Players log in with an account of the platform; otherwise with name and password of the game's own.
    static bool HasAccounts();

    virtual ~PlatformService() = default;

    // Some methods return a text at once. A method that the service doesn't have is a std::runtime_error.
    virtual std::optional<std::string> Call(std::string_view method, const std::vector<Json>& arguments = {}) = 0;

    // For what mustn't happen twice, such as a payment: the call is made once, and has no time-out. If the service can
    // tell answers apart, it calls the function just before it gives the answer to this call; or with false when the
    // connection broke, and no answer will come.
    using Outcome = std::function<void(bool isAnswered)>;
    virtual void CallOnce(std::string_view method, const std::vector<Json>& arguments, Outcome) { Call(method, arguments); }

    // How a service reports what came of a call: before the next frame the object of this name gets the message, with
    // the text. Any thread.
    static void Answer(std::string object, std::string method, std::string text);
};
