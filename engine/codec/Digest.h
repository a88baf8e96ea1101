#pragma once

#include <string>
#include <string_view>

namespace Digest {

// MD5 as 32 lower-case hexadecimal digits: what file lists have.
std::string Of(std::string_view bytes);

}  // namespace Digest
