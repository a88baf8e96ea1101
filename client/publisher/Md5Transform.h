#pragma once

#include "engine/codec/Digest.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

using Digest::Md5State;

// MD5 of what is there as a whole, and the steps in which Md5Hash gets to it. A digest is 16 bytes.
class Md5Transform {
public:
    Md5Transform() = delete;

    // Makes the bytes of a text that stands here as UTF-8.
    using Encoding = std::string (*)(std::string_view text);

    // Of bytes, or of a text as it stands. Without any, as without an encoding, they throw std::invalid_argument.
    static std::string GetHash(std::optional<std::string_view> input);
    static std::string GetHash(std::optional<std::string_view> input, Encoding encoding);
    // The same as 32 digits, in capitals.
    static std::string GetHashString(std::optional<std::string_view> input);
    static std::string GetHashString(std::optional<std::string_view> input, Encoding encoding);

    // The next 64 bytes.
    static void ProcessBlock(std::string_view input, Md5State& state, std::size_t offset);
    // The last 0 to 63 bytes of a message of so many bits.
    static std::string FinishDigest(std::string_view rest, Md5State state, std::int64_t bits);
};
