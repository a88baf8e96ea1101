#include "engine/codec/Digest.h"

#include "engine/codec/Hex.h"

#include <openssl/evp.h>
#include <stdexcept>

std::string Digest::Of(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    // Some machines are set up to refuse it.
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 can't be used here.");
    return Hex::Encode({reinterpret_cast<const char*>(digest), length});
}
