#pragma once

#include "client/publisher/Md5Transform.h"

#include <cstdint>
#include <string>
#include <string_view>

// MD5 of a message that comes in pieces, or of one after the other.
class Md5Hash {
public:
    static constexpr int HashSize = 128;  // bits

    // The 16 bytes of a whole message. Empty again afterwards.
    std::string ComputeHash(std::string_view message);

    void Initialize() { *this = {}; }
    void HashCore(std::string_view piece);
    // Of all pieces so far; more may follow.
    std::string HashFinal() const { return Md5Transform::FinishDigest(buffer, state, totalLength * 8); }

private:
    std::string buffer;  // less than a block, which waits for more
    Md5State state;
    std::int64_t totalLength = 0;
};
