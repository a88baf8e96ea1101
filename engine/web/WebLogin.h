#pragma once

#include <string>

// An account on a server. Never to be logged.
struct WebLogin {
    std::string Name;  // empty: as a guest
    std::string Password;
};
