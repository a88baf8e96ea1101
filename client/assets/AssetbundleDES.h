#pragma once

#include <string>
#include <string_view>

// Encrypts texts with DES. The result is Base64, of which each character is written as two hexadecimal digits. Only for
// data that has to have this form: DES is easily broken.
//
// The key is a text of eight characters, of which those outside ASCII count as "?". Both functions throw FormatError for keys of another
// length and for those that are known to be weak. DecryptDES also throws it for texts that aren't of this form and, nearly always, for a
// wrong key. It ignores the last character of a text with an odd length.
class AssetbundleDES {
public:
    static std::string EncryptDES(std::string_view text, std::string_view keyText);
    static std::string DecryptDES(std::string_view cipherText, std::string_view keyText);
};
