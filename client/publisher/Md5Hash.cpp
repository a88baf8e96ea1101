#include "client/publisher/Md5Hash.h"

#include <algorithm>

std::string Md5Hash::ComputeHash(std::string_view message) {
    HashCore(message);
    const std::string digest = HashFinal();
    Initialize();
    return digest;
}

void Md5Hash::HashCore(std::string_view piece) {
    constexpr std::size_t BlockSize = Digest::Md5BlockSize;
    totalLength += static_cast<std::int64_t>(piece.size());
    if (!buffer.empty()) {
        const std::size_t missing = std::min(BlockSize - buffer.size(), piece.size());
        buffer += piece.substr(0, missing);
        piece.remove_prefix(missing);
        if (buffer.size() < BlockSize)
            return;
        Md5Transform::ProcessBlock(buffer, state, 0);
    }
    std::size_t position = 0;
    for (; piece.size() - position >= BlockSize; position += BlockSize)
        Md5Transform::ProcessBlock(piece, state, position);
    buffer = piece.substr(position);
}
