#pragma once

#include <string>

// What the scripts are told of this client before they begin: their global flags, as a script of its own.
class ClientConstBuilder {
public:
    static std::string SetClientConst();
};
