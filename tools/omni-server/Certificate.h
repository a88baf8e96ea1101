#pragma once

#include <string>

// A certificate for TLS servers on this machine, and its private key, both as PEM.
struct Certificate {
    std::string Text;
    std::string Key;

    // Returns a new self-signed certificate: clients have to be told to trust it.
    static Certificate Make();
};
