#pragma once

#include "client/publisher/Md5Transform.h"

#include <cstdint>
#include <string>
#include <string_view>

// Computes MD5 digests: of whole messages, or of one that comes in pieces.
class Md5Hash {
public:
    static constexpr int HashSize = 128;  // bits

    // Returns the 16 bytes of a message's digest. Afterwards, the next message can begin.
    std::string ComputeHash(std::string_view message);

    void Initialize() { *this = {}; }
    void HashCore(std::string_view piece);
    // Returns the digest of all pieces so far; more may follow.
    std::string HashFinal() const { return Md5Transform::FinishDigest(buffer, state, totalLength * 8); }

private:
    std::string buffer;  // the bytes after the last whole block
    Md5State state;
    std::int64_t totalLength = 0;
};
