#pragma once

#include <string>
#include <string_view>

// Encrypts texts with DES and writes them as hexadecimal digits. Only for data that has to have this form: DES is easily broken.
//
// The key is a text of eight characters, of which those outside ASCII count as "?". Both functions throw FormatError for any
// other key, for the keys that DES is known to be weak with, and for digits that don't come from this key.
class AssetbundleDES {
public:
    static std::string EncryptDES(std::string_view text, std::string_view keyText);
    static std::string DecryptDES(std::string_view cipherText, std::string_view keyText);
};
