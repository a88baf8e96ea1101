#pragma once

#include <string>
#include <string_view>

// Converts data to a whole zlib stream, and back.
namespace Zlib {

std::string Compress(std::string_view bytes);
// Throws FormatError when the bytes are no zlib stream, or one that ends too early. Ignores bytes behind the stream's end.
std::string Decompress(std::string_view bytes);

}  // namespace Zlib
