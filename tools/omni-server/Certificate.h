#pragma once

#include <string>

// With which a server proves to be this machine. Both are PEM.
struct Certificate {
    std::string Text;
    std::string Key;

    // A new one, signed by itself: clients have to be told to trust it.
    static Certificate Make();
};
