#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Digest {

// Returns the MD5 digest as 32 lower-case hexadecimal digits, as it stands in the game's file lists.
std::string Of(std::string_view bytes);

// The state of MD5 between two blocks. A new Md5State is the state before the first block.
struct Md5State {
    std::uint32_t A = 0x67452301, B = 0xEFCDAB89, C = 0x98BADCFE, D = 0x10325476;
};
constexpr int Md5BlockSize = 64;
// Adds the next 64 bytes to the state. For callers that get their data in pieces: they have to append MD5's padding to the
// data themselves.
void AddMd5Block(Md5State& state, const char* block);

// The 20 bytes of an HMAC with SHA-1.
std::string HmacSha1(std::string_view text, std::string_view key);

}  // namespace Digest
