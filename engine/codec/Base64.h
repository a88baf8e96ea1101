#pragma once

#include <string>
#include <string_view>

// Bytes as printable text: the standard alphabet with "+" and "/", filled up with "=", without line breaks.
namespace Base64 {

std::string Encode(std::string_view bytes);
std::string Decode(std::string_view text);  // throws FormatError for any other text

}  // namespace Base64
