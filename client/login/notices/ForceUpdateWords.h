#pragma once

#include <string>

// The client's own texts for a notice that it is too old for the servers.
struct ForceUpdateWords {
    std::string Title, Text, Button;

    ForceUpdateWords();
};
