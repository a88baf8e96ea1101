/*
 * Makes an Ed25519 key and a certificate signed with that same key, and returns both as PEM text.
 * The OpenSSL objects are held by owning pointers, so they are freed on the way out, even when a
 * step fails and Make throws.
 */
#include "tools/omni-server/Certificate.h"

#include "engine/base/Freed.h"

#include <openssl/bio.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>
#include <stdexcept>

namespace {

constexpr long Day = 24 * 60 * 60;

// Returns what a function writes into a BIO.
template <class Write> std::string Written(const Write& write) {
    // The text belongs to the BIO, so it is copied before the BIO goes. It has no closing zero,
    // hence the length.
    const std::unique_ptr<BIO, Freed<BIO_free_all>> memory(BIO_new(BIO_s_mem()));
    write(memory.get());
    char* text = nullptr;
    const long length = BIO_get_mem_data(memory.get(), &text);
    return std::string(text, size_t(length));
}

bool Add(X509* certificate, int kind, const char* value) {
    // The certificate takes a copy of the extension, so this one is still freed here. -1 appends
    // it behind the others.
    const std::unique_ptr<X509_EXTENSION, Freed<X509_EXTENSION_free>> extension(X509V3_EXT_conf_nid(nullptr, nullptr, kind, value));
    return extension && X509_add_ext(certificate, extension.get(), -1);
}

}  // namespace

Certificate Certificate::Make() {
    const std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY_free>> key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"));
    const std::unique_ptr<X509, Freed<X509_free>> certificate(X509_new());
    X509* const made = certificate.get();
    // This points into the certificate, so entries added to it change the certificate directly.
    X509_NAME* const name = X509_get_subject_name(made);
    // The chain stops at the first step that fails. The name has to be filled before it is copied
    // as the issuer, and signing comes last because the signature covers all the rest. Validity
    // begins a day early, for clocks that are behind. Clients look for the host in the alternative
    // names, and version 3 is what allows such extensions. Ed25519 takes no separate digest, hence
    // the null.
    const bool isGood =
        key && X509_set_version(made, X509_VERSION_3) && ASN1_INTEGER_set(X509_get_serialNumber(made), 1) &&
        X509_gmtime_adj(X509_getm_notBefore(made), -Day) && X509_gmtime_adj(X509_getm_notAfter(made), 3650 * Day) &&
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0) &&
        X509_set_issuer_name(made, name) && X509_set_pubkey(made, key.get()) &&
        Add(made, NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1") && Add(made, NID_basic_constraints, "critical,CA:TRUE") &&
        X509_sign(made, key.get(), nullptr);
    if (!isGood)
        throw std::runtime_error("no certificate can be made here");
    // No cipher and no password are given, so the key is written unencrypted.
    return {Written([&](BIO* to) { PEM_write_bio_X509(to, made); }),
            Written([&](BIO* to) { PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr); })};
}
