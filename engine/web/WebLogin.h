#pragma once

#include <string>

// An account on a server. Never to be logged.
struct WebLogin {
    std::string Name;  // none: as a guest
    std::string Password;
};
