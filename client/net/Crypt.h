#pragma once

#include "engine/codec/RC4.h"

// Both directions of one connection. They begin with the same key, and then go on each by itself.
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
