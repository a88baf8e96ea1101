#pragma once

#include "engine/codec/Digest.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

using Digest::Md5State;

// Computes the MD5 digest of a whole message, and has the steps for Md5Hash, which gets a message in pieces.
class Md5Transform {
public:
    Md5Transform() = delete;

    // Converts a text from UTF-8 to the encoding whose bytes are to be hashed.
    using Encoding = std::string (*)(std::string_view text);

    // Returns the 16 bytes of the digest. Throws std::invalid_argument when there is no input or no encoding.
    static std::string GetHash(std::optional<std::string_view> input);
    static std::string GetHash(std::optional<std::string_view> input, Encoding encoding);
    // The same as 32 hexadecimal digits, in capitals.
    static std::string GetHashString(std::optional<std::string_view> input);
    static std::string GetHashString(std::optional<std::string_view> input, Encoding encoding);

    // Adds the 64 bytes at the offset to the state.
    static void ProcessBlock(std::string_view input, Md5State& state, std::size_t offset);
    // Adds the last 0 to 63 bytes of a message, whose whole length is given in bits. Returns the digest.
    static std::string FinishDigest(std::string_view rest, Md5State state, std::int64_t bits);
};
