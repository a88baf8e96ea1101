#include "engine/codec/TlsStream.h"

#include "engine/base/Freed.h"

#include <algorithm>
#include <new>
#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <stdexcept>
#include <utility>

namespace {

using Context = std::unique_ptr<SSL_CTX, Freed<SSL_CTX_free>>;
using Memory = std::unique_ptr<BIO, Freed<BIO_free_all>>;

void Require(bool isGood, const std::string& text) {
    if (isGood)
        return;
    const char* const reason = ERR_reason_error_string(ERR_peek_last_error());
    ERR_clear_error();
    throw std::runtime_error(text + (reason ? std::string(": ") + reason : "") + ".");
}

Memory Holding(std::string_view text) { return Memory(BIO_new_mem_buf(text.data(), static_cast<int>(text.size()))); }

}  // namespace

TlsStream::TlsStream(SSL_CTX* context, std::string host) : m_Host(std::move(host)), m_Ssl(SSL_new(context), &SSL_free) {
    SSL* const ssl = m_Ssl.get();
    BIO* const in = ssl ? BIO_new(BIO_s_mem()) : nullptr;
    BIO* const out = in ? BIO_new(BIO_s_mem()) : nullptr;
    if (!out)
        throw std::bad_alloc();
    SSL_set_bio(ssl, in, out);
    SSL_set_options(ssl, SSL_OP_NO_RENEGOTIATION);  // else even writing could wait for the other side
    if (m_Host.empty()) {
        SSL_set_accept_state(ssl);
        return;
    }
    SSL_set_connect_state(ssl);
    SSL_set_verify(ssl, SSL_VERIFY_PEER, nullptr);
    // The certificate must be for the host's IP address, if that is what was given, else for its name.
    if (!X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(ssl), m_Host.c_str())) {
        Require(SSL_set1_host(ssl, m_Host.c_str()), "\"" + m_Host + "\" can't be the name of a server");
        SSL_set_tlsext_host_name(ssl, m_Host.c_str());
    }
    ERR_clear_error();
}

TlsStream::TlsStream(TlsStream&&) noexcept = default;
TlsStream::~TlsStream() = default;

TlsStream TlsStream::ToServer(const std::string& host, const std::string& trustedFile) {
    const Context context(SSL_CTX_new(TLS_client_method()));
    // OpenSSL reads only those certificate authorities from their folder that it needs. The file with all of them would take 30 ms.
    Require(context && SSL_CTX_set_default_verify_dir(context.get()), "TLS can't be used here");
    if (!trustedFile.empty())
        Require(SSL_CTX_load_verify_file(context.get(), trustedFile.c_str()), "No certificate can be read from \"" + trustedFile + "\"");
    TlsStream stream(context.get(), host);
    stream.Shake();
    return stream;
}

TlsStream TlsStream::ToClient(const std::string& certificate, const std::string& key) {
    const Context context(SSL_CTX_new(TLS_server_method()));
    const std::unique_ptr<X509, Freed<X509_free>> own(PEM_read_bio_X509(Holding(certificate).get(), nullptr, nullptr, nullptr));
    const std::unique_ptr<EVP_PKEY, Freed<EVP_PKEY_free>> secret(PEM_read_bio_PrivateKey(Holding(key).get(), nullptr, nullptr, nullptr));
    Require(context && own && secret && SSL_CTX_use_certificate(context.get(), own.get()) &&
                SSL_CTX_use_PrivateKey(context.get(), secret.get()),
            "This certificate and key are of no use");
    return TlsStream(context.get(), {});
}

TlsStream TlsStream::Beside() const {
    TlsStream stream(SSL_get_SSL_CTX(m_Ssl.get()), m_Host);
    if (SSL_SESSION* const session = SSL_get1_session(m_Ssl.get())) {
        SSL_set_session(stream.m_Ssl.get(), session);
        SSL_SESSION_free(session);
    }
    stream.Shake();
    return stream;
}

// Takes the result of an OpenSSL call. Returns false if the call needs more bytes from the other side, or if the other side has
// ended TLS. Throws if it has failed.
bool TlsStream::GoesOn(int result) const {
    const int error = SSL_get_error(m_Ssl.get(), result);
    if (error == SSL_ERROR_NONE)
        return true;
    if (error == SSL_ERROR_WANT_READ || error == SSL_ERROR_ZERO_RETURN)
        return false;
    if (const long mistrust = SSL_get_verify_result(m_Ssl.get()); mistrust != X509_V_OK) {
        ERR_clear_error();
        throw std::runtime_error(
            std::string("The certificate of \"") + m_Host + "\" can't be trusted: " + X509_verify_cert_error_string(mistrust) + ".");
    }
    Require(false, "TLS has failed");
    return false;
}

void TlsStream::Shake() {
    ERR_clear_error();
    if (GoesOn(SSL_do_handshake(m_Ssl.get())) && !m_Waiting.empty())
        Say(std::exchange(m_Waiting, {}));
}

bool TlsStream::IsReady() const { return SSL_is_init_finished(m_Ssl.get()); }

void TlsStream::Say(std::string_view text) {
    if (!IsReady()) {
        m_Waiting += text;
        return;
    }
    ERR_clear_error();
    for (std::size_t written = 0; !text.empty(); text.remove_prefix(written))
        if (!GoesOn(SSL_write_ex(m_Ssl.get(), text.data(), text.size(), &written)))
            throw std::runtime_error("The other side has ended TLS.");
}

void TlsStream::SayGoodbye() {
    ERR_clear_error();
    if (IsReady())
        SSL_shutdown(m_Ssl.get());
}

bool TlsStream::IsLeftAlone() const { return SSL_get_shutdown(m_Ssl.get()) == SSL_RECEIVED_SHUTDOWN; }

std::string TlsStream::Hear(std::string_view bytes) {
    BIO* const in = SSL_get_rbio(m_Ssl.get());
    for (std::size_t written = 0; !bytes.empty(); bytes.remove_prefix(written))
        if (!BIO_write_ex(in, bytes.data(), bytes.size(), &written))
            throw std::bad_alloc();
    if (!IsReady())
        Shake();
    std::string text;
    if (!IsReady())
        return text;
    ERR_clear_error();
    constexpr std::size_t largestRecord = 16 * 1024;
    for (std::size_t length = 0, count = 0;; length += count) {
        text.resize(length + largestRecord);
        if (!GoesOn(SSL_read_ex(m_Ssl.get(), text.data() + length, largestRecord, &count))) {
            text.resize(length);
            return text;
        }
    }
}

std::string TlsStream::TakeOutput() {
    BIO* const out = SSL_get_wbio(m_Ssl.get());
    std::string bytes(BIO_ctrl_pending(out), '\0');
    std::size_t count = 0;
    if (!bytes.empty())
        BIO_read_ex(out, bytes.data(), bytes.size(), &count);
    bytes.resize(count);
    return bytes;
}
