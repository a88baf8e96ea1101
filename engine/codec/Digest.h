#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Digest {

// MD5 as 32 lower-case hexadecimal digits: what file lists have.
std::string Of(std::string_view bytes);

// The four numbers that MD5 goes on with from block to block, as they are before the first one.
struct Md5State {
    std::uint32_t A = 0x67452301, B = 0xEFCDAB89, C = 0x98BADCFE, D = 0x10325476;
};
constexpr int Md5BlockSize = 64;
// For whoever gets the bytes piece by piece, and knows what stands behind the last one.
void AddMd5Block(Md5State& state, const char* block);

// The 20 bytes of an HMAC with SHA-1.
std::string HmacSha1(std::string_view text, std::string_view key);

}  // namespace Digest
