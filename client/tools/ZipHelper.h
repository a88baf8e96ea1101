#pragma once

#include <string>
#include <string_view>

// Packs, hides and compares data.
class ZipHelper {
public:
    // MD5 of data, for example of what was read from a file, as 32 lower-case hexadecimal digits.
    static std::string GetMD5HashFromFile(std::string_view bytes);

    // Texts enciphered with DES, as Base64. Key and start value stand in the build's settings (ClientConfig). FormatError when
    // they are missing or wrong, and for a text that doesn't come from them.
    static std::string EncryptString(std::string_view text);
    static std::string DecryptString(std::string_view text);
};
