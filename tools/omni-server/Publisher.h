#pragma once

#include "tools/omni-server/Manner.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Stands in for a publisher whose edition of a game has accounts, a store and ratings of its own. It sells whatever is asked
// for, and checks every signature.
class Publisher {
public:
    struct Reply {
        int Status = 200;
        std::string Type, Text;
    };
    // Returns nullopt for a path that isn't the publisher's. `base` is the part of the address before the path.
    std::optional<Reply> Answer(const std::string& base, const std::string& path, const std::string& query, const Manner& manner);

    // Returns a path for the log. If it ends in a token or an e-mail address, which must not be logged, this is left out.
    static std::string WithoutToken(const std::string& path);

private:
    struct Account {
        std::string Id, PasswordDigest, Email;
    };
    // What is known of a game that is running, since it asked for "/init". m_Starts has this by the token that the game got then.
    struct Start {
        std::string Key, Sign;
        std::vector<std::string> SignInTexts;  // the signed texts of its sign-ins
        std::string Account, PlayerToken;   // who is signed in
        std::string Email, Code;            // `Code` was sent to `Email`
    };
    struct Order {
        std::string Amount, Secret;
    };
    struct Request;

    Reply Begin(const Request& request);
    Reply MakeUpAccount();
    Reply SignUp(const Request& request);
    Reply SignIn(const Request& request);
    Reply SignOut(const Request& request);
    Reply BindEmail(const Request& request);
    Reply Rate(const Request& request) const;
    Reply Sell(const Request& request);
    Reply TakeReport(const Request& request);
    Reply Cancel(const Request& request);
    Reply ListPayMethods(const Request& request, const std::string& token) const;

    Start* StartOf(const Request& request);
    std::string NewSecret();

    std::map<std::string, Start> m_Starts;
    std::map<std::string, Account> m_Accounts;
    std::map<std::string, std::string> m_Mail;  // the latest mail to each address
    std::map<std::string, Order> m_Orders;
    std::uint64_t m_Secrets = 0;                // how many names and secrets were made so far
};
