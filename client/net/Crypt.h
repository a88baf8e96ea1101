#pragma once

#include "engine/codec/RC4.h"

// The ciphers for both directions of a connection. They begin with the same key; then each has its own state.
class Crypt {
public:
    void SetKey(std::string_view key) {
        _encrypt.SetKey(key);
        _decrypt.SetKey(key);
    }
    void Encrypt(std::span<char> bytes) { _encrypt.Crypt(bytes); }
    void Decrpty(std::span<char> bytes) { _decrypt.Crypt(bytes); }

private:
    RC4 _encrypt;
    RC4 _decrypt;
};
