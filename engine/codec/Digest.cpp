#include "engine/codec/Digest.h"

#include <openssl/evp.h>

std::string Digest::Of(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr);
    std::string text;
    for (unsigned i = 0; i < length; ++i)
        for (const int digit : {digest[i] >> 4, digest[i] & 15})
            text += "0123456789abcdef"[digit];
    return text;
}
