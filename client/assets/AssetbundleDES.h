#pragma once

#include <string>
#include <string_view>

// Texts enciphered with DES, as digits that can stand anywhere. For what has this form; it keeps no secret from anybody who
// wants to know.
//
// The key is a text of eight characters, of which those outside ASCII count as "?". Both functions throw FormatError for any
// other key, for the keys that DES is known to be weak with, and for digits that don't come from this key.
class AssetbundleDES {
public:
    static std::string EncryptDES(std::string_view text, std::string_view keyText);
    static std::string DecryptDES(std::string_view cipherText, std::string_view keyText);
};
