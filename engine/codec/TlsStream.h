#pragma once

#include <memory>
#include <string>
#include <string_view>

struct ssl_st;
struct ssl_ctx_st;

// One side of a TLS connection, without the socket: the owner passes the bytes that it receives to Hear, and sends those that
// TakeOutput returns. When TLS fails, for instance as a certificate can't be trusted, functions throw a std::runtime_error with
// the reason.
class TlsStream {
public:
    // Returns a client's side. The server has to show a certificate for this host name or IP address, signed by a certificate
    // authority of the system or, unless `trustedFile` is empty, by a self-signed certificate in that PEM file, which may be
    // the server's own.
    static TlsStream ToServer(const std::string& host, const std::string& trustedFile);
    // Returns a server's side. Certificate and key are PEM texts.
    static TlsStream ToClient(const std::string& certificate, const std::string& key);
    // Returns the same side of another connection. A client resumes this connection's session, so that the server knows
    // that both belong together.
    TlsStream Beside() const;

    TlsStream(TlsStream&&) noexcept;
    ~TlsStream();

    bool IsReady() const;  // the handshake is complete; before that, Say keeps its texts
    void Say(std::string_view text);
    void SayGoodbye();
    bool IsLeftAlone() const;  // the other side has ended TLS, and this one hasn't called SayGoodbye yet
    // Takes bytes that were received from the other side. Returns the text that they complete, decrypted.
    std::string Hear(std::string_view bytes);

    // Returns the encrypted bytes that have to be sent to the other side now, and removes them here.
    std::string TakeOutput();

private:
    TlsStream(ssl_ctx_st* context, std::string host);
    void Shake();
    bool GoesOn(int result) const;

    std::string m_Host;  // empty on a server's side
    std::unique_ptr<ssl_st, void (*)(ssl_st*)> m_Ssl;
    std::string m_Waiting;  // passed to Say before the handshake was complete
};
