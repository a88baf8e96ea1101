#pragma once

#include <string>
#include <string_view>

// Bytes as text: two digits for each, in small letters.
namespace Hex {

std::string Encode(std::string_view bytes);
std::string Decode(std::string_view text);  // capitals, too; throws FormatError for any other text

}  // namespace Hex
