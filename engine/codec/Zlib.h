#pragma once

#include <string>
#include <string_view>

// Whole zlib streams.
namespace Zlib {

std::string Compress(std::string_view bytes);
// Throws FormatError when that is no stream, or when it ends too early. What stands behind its end is left out.
std::string Decompress(std::string_view bytes);

}  // namespace Zlib
