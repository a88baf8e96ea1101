#pragma once

#include <string>
#include <string_view>

// The DES cipher, chained from block to block (CBC), with PKCS#7 padding. Only for data that already use it: DES is
// easily broken.
//
// The key has 8 bytes. The start value (IV) has at least 8, of which only the first 8 count. Both functions throw FormatError
// for other lengths and for the sixteen keys that are known to be weak. Decrypt also throws it for bytes that don't end in
// valid padding, as with a wrong key.
namespace Des {

std::string Encrypt(std::string_view bytes, std::string_view key, std::string_view start);
std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view start);

}  // namespace Des
