/*
 * Makes a random salt for each password and keeps salt and scrypt hash together as one hex text,
 * from which Fits takes the salt again to hash the password that it is given and compare.
 */
#include "tools/omni-server/Passwords.h"

#include "engine/codec/Hex.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

namespace {

constexpr size_t SaltSize = 16, HashSize = 32;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// Takes a few hundredths of a second, so that nobody can try many passwords.
std::string Hash(const std::string& password, const std::string& salt) {
    // scrypt needs about 128 * Cost * BlockSize bytes, here 16 MiB, which must stay below
    // MostMemory. These numbers aren't kept in the sealed text, so after a change earlier texts no
    // longer fit.
    constexpr uint64_t Cost = 1 << 14, BlockSize = 8, Lanes = 1, MostMemory = 64 << 20;
    std::string hash(HashSize, '\0');
    const auto* const salted = reinterpret_cast<const unsigned char*>(salt.data());
    if (EVP_PBE_scrypt(
            password.data(), password.size(), salted, salt.size(), Cost, BlockSize, Lanes, MostMemory, Bytes(hash), hash.size()) != 1)
        throw std::runtime_error("a password can't be sealed here");
    return hash;
}

}  // namespace

std::string Passwords::Seal(const std::string& password) {
    std::string salt(SaltSize, '\0');
    if (RAND_bytes(Bytes(salt), int(salt.size())) != 1)
        throw std::runtime_error("no random numbers");
    return Hex::Encode(salt + Hash(password, salt));
}

bool Passwords::Fits(const std::string& sealed, const std::string& password) {
    const std::string bytes = Hex::Decode(sealed);
    // The size is checked first, so that substr and the comparison stay within the bytes.
    return bytes.size() == SaltSize + HashSize &&
           CRYPTO_memcmp(Hash(password, bytes.substr(0, SaltSize)).data(), bytes.data() + SaltSize, HashSize) == 0;
}
