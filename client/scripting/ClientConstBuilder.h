#pragma once

#include <string>

// Makes a script that sets global flags, which tell the game's scripts about this client. LuaManager::InitStart runs it before them.
class ClientConstBuilder {
public:
    static std::string SetClientConst();
};
