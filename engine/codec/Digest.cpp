#include "engine/codec/Digest.h"

#include "engine/codec/Hex.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/md5.h>
#include <stdexcept>

std::string Digest::Of(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    // Fails on machines whose OpenSSL is set up to refuse MD5.
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 can't be used here.");
    return Hex::Encode({reinterpret_cast<const char*>(digest), length});
}

void Digest::AddMd5Block(Md5State& state, const char* block) {
    MD5_CTX step{};
    step.A = state.A, step.B = state.B, step.C = state.C, step.D = state.D;
    MD5_Transform(&step, reinterpret_cast<const unsigned char*>(block));
    state = {step.A, step.B, step.C, step.D};
}

std::string Digest::HmacSha1(std::string_view text, std::string_view key) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    // The key is never null, which OpenSSL can take for the key of the call before.
    if (!HMAC(EVP_sha1(), key.empty() ? "" : key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()),
              text.size(), digest, &length))
        throw std::runtime_error("HMAC with SHA-1 can't be used here.");
    return {reinterpret_cast<const char*>(digest), length};
}
