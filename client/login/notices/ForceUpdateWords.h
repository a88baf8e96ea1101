#pragma once

#include <string>

// What the client says by itself when it is too old for the servers.
struct ForceUpdateWords {
    std::string Title, Text, Button;

    ForceUpdateWords();
};
