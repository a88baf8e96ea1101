#pragma once

#include <string>
#include <string_view>

// The DES cipher, chained from block to block (CBC), with PKCS#7 padding. For data that have it; it keeps no secret from
// anybody who wants to know.
//
// The key has 8 bytes. Of the start value the first 8 count. Both functions throw FormatError: for other lengths, for the
// sixteen keys that are known to be weak, and for bytes that can't have been enciphered, which a wrong key gives too.
namespace Des {

std::string Encrypt(std::string_view bytes, std::string_view key, std::string_view start);
std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view start);

}  // namespace Des
