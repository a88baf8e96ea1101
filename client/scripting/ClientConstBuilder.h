#pragma once

#include <string>

// Makes a script that sets global flags, which tell the game's scripts about this client. It runs before all others.
class ClientConstBuilder {
public:
    static std::string SetClientConst();
};
