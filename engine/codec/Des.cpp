#include "engine/codec/Des.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <array>
#include <memory>
#include <openssl/evp.h>

namespace {

constexpr std::size_t Block = 8;

// A weak key alternates between two of these pairs, which may be the same: their first bytes are in the first half of the key, the
// second ones in the other half. The lowest bit of each byte is only for parity.
bool IsWeak(std::string_view key) {
    constexpr std::array<std::pair<int, int>, 4> bytes{{{0x00, 0x00}, {0x1E, 0x0E}, {0xE0, 0xF0}, {0xFE, 0xFE}}};
    const auto at = [key](std::size_t place) { return key[place] & 0xFE; };
    return std::ranges::all_of(std::array{0, 1}, [&](int turn) {
        return std::ranges::any_of(bytes, [&](const auto& byte) {
            return at(turn) == byte.first && at(turn + 2) == byte.first && at(turn + 4) == byte.second && at(turn + 6) == byte.second;
        });
    });
}

std::string Run(std::string_view bytes, std::string_view key, std::string_view start, bool encrypts) {
    if (key.size() != Block)
        throw FormatError("A DES key has 8 bytes.");
    if (IsWeak(key))
        throw FormatError("This DES key is weak.");
    if (start.size() < Block)
        throw FormatError("The start value of DES has 8 bytes.");

    // OpenSSL has single DES only in a module that may be missing. Triple DES with three equal keys has the same result.
    const std::string triple = std::string(key).append(key).append(key);
    const auto* const text = reinterpret_cast<const unsigned char*>(bytes.data());
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    bool isGood =
        cipher && EVP_CipherInit_ex(cipher.get(), EVP_des_ede3_cbc(), nullptr, reinterpret_cast<const unsigned char*>(triple.data()),
                                    reinterpret_cast<const unsigned char*>(start.data()), encrypts);
    std::string result(bytes.size() + Block, '\0');
    std::size_t length = 0;
    const auto end = [&] { return reinterpret_cast<unsigned char*>(result.data()) + length; };
    // In pieces, since the library counts in int.
    constexpr std::size_t piece = 1 << 20;
    int count = 0;
    for (std::size_t from = 0; isGood && from < bytes.size(); from += piece, length += count)
        isGood = EVP_CipherUpdate(cipher.get(), end(), &count, text + from, static_cast<int>(std::min(piece, bytes.size() - from)));
    if (!isGood || !EVP_CipherFinal_ex(cipher.get(), end(), &count))
        throw FormatError(encrypts ? "DES can't be used here." : "These bytes were not enciphered with this DES key.");
    result.resize(length + count);
    return result;
}

}  // namespace

std::string Des::Encrypt(std::string_view bytes, std::string_view key, std::string_view start) { return Run(bytes, key, start, true); }

std::string Des::Decrypt(std::string_view bytes, std::string_view key, std::string_view start) { return Run(bytes, key, start, false); }
