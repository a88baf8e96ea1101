/*
 * Answers the game's platform calls with JSON and keeps the state behind them: the number of the
 * current user, a count of logins and the session. Answer changes this state for a call only when
 * its result is a success, then adds the result to the reply as a notice. UserWith compares
 * credentials with the same state, so they hold only until the next login, logout or switch of
 * accounts.
 */
#include "tools/omni-server/Accounts.h"

#include "engine/base/Json.h"

#include <map>
#include <string_view>

namespace {

constexpr int Success = 100;

// The messages that report the result of a call. Other calls have none.
const std::map<std::string, std::string_view, std::less<>> Notices = {
    {"InitSDK", "NotifyInitFinish"},    {"Login", "NotifyLogin"},       {"Logout", "NotifyLogout"},
    {"SwitchAccount", "NotifyRelogin"}, {"PayItem", "NotifyPayResult"}, {"CallAnyFunction", "NotifyVipInfo"},
    {"ExitGame", "NotifyExitGame"},
};

// The result is put in as text, so the game has to parse JSON within JSON. The list is read back
// from the reply and set again, so that a second notice joins the first.
void AddNotice(Json& reply, std::string_view method, const Json& result) {
    Json notice;
    notice.Set("object", "sdk_receiver").Set("method", method).Set("text", result.Write());
    Json notices = reply["notices"];
    reply.Set("notices", notices.Add(notice));
}

}  // namespace

std::string PlatformAccounts::Answer(const std::string& method, const Manner& manner) {
    // A lone brace can't be parsed as JSON. This returns before any state changes.
    if (manner.IsNonsense)
        return "{";
    const int code = manner.Answer.value_or(Success);
    Json reply = Json::Object();
    Json result;
    result.Set("result_code", code);
    if (method == "InitSDK") {
        Json returns;
        reply.Set("returns", returns.Set("GetChannel", "1").Set("GetVersion", "1.0.0"));
        result.Set("app_id", "1").Set("channel_id", "1").Set("extra_params", "");
    }
    // With another code, the game still gets its notice, but user and session stay as they were.
    if (code == Success) {
        if (method == "SwitchAccount")
            ++m_User;
        if (method == "Logout" || method == "SwitchAccount")
            m_Session.clear();
        if (method == "Login") {
            // The count only rises, so a second login gets "session2" and the token "session1" no
            // longer fits.
            m_Session = "session" + std::to_string(++m_Logins);
            result.Set("user_id", User()).Set("user_name", User()).Set("session_id", m_Session);
        }
    }
    if (const auto notice = Notices.find(method); notice != Notices.end())
        AddNotice(reply, notice->second, result);

    // The rules may say that the player then logs out, or switches accounts, in the platform's own menu.
    if (!manner.Then.empty()) {
        m_Session.clear();
        // The comparison adds 1 or 0: player1 becomes player2 after a switch and stays player1
        // after a logout.
        m_User += manner.Then == "SwitchAccount";
        Json done;
        AddNotice(reply, Notices.find(manner.Then)->second, done.Set("result_code", Success));
    }
    return reply.Write();
}

// Text that isn't JSON counts as wrong credentials, not as an error. The session is checked for
// being empty first, so that an empty token doesn't fit while nobody is logged in.
std::optional<std::string> PlatformAccounts::UserWith(const std::string& credentials) const try {
    const Json login = Json::Parse(credentials);
    if (m_Session.empty() || login["token"] != Json(m_Session) || login["id"] != Json(User()))
        return {};
    return User();
} catch (const JsonError&) {
    return {};
}
