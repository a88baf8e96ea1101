#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Digest {

// MD5 as 32 lower-case hexadecimal digits: what file lists have.
std::string Of(std::string_view bytes);

// The state of MD5 between two blocks. A new one is that before the first block.
struct Md5State {
    std::uint32_t A = 0x67452301, B = 0xEFCDAB89, C = 0x98BADCFE, D = 0x10325476;
};
constexpr int Md5BlockSize = 64;
// For callers that get the bytes piece by piece. They have to add MD5's padding behind the last one themselves.
void AddMd5Block(Md5State& state, const char* block);

// The 20 bytes of an HMAC with SHA-1.
std::string HmacSha1(std::string_view text, std::string_view key);

}  // namespace Digest
