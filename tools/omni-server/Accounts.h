#pragma once

#include "tools/omni-server/Manner.h"

#include <optional>
#include <set>
#include <string>

// Stands in for a phone's platform: one player, whose account the platform knows without asking. When the player switches accounts,
// the next one is in use.
class PlatformAccounts {
public:
    // Returns the platform's reply, as JSON, to the game's call of this method.
    std::string Answer(const std::string& method, const Manner& manner);

    // Returns the user who is logged in, if these are the credentials that the latest login gave; nullopt otherwise.
    std::optional<std::string> UserWith(const std::string& credentials) const;

private:
    std::string User() const { return "player" + std::to_string(m_User); }

    int m_User = 1;
    int m_Logins = 0;
    std::string m_Session;   // empty: logged out
};
