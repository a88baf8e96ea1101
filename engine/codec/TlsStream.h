#pragma once

#include <memory>
#include <string>
#include <string_view>

struct ssl_st;
struct ssl_ctx_st;

// One side of a connection with TLS. It carries nothing itself: its owner gives it what comes from the other side, and sends
// there what it has to say. Everything throws a std::runtime_error that says why the other side can't be talked to.
class TlsStream {
public:
    // A client's side, for a server that can prove to be this host. The system's authorities count, and the certificate in the
    // given file, if there is one.
    static TlsStream ToServer(const std::string& host, const std::string& trustedFile);
    // A server's side. Certificate and key as PEM.
    static TlsStream ToClient(const std::string& certificate, const std::string& key);
    // Another connection to the same server. It resumes this one's session, so that the server knows that both belong together.
    TlsStream Beside() const;

    TlsStream(TlsStream&&) noexcept;
    ~TlsStream();

    bool IsReady() const;             // both sides have agreed. What is said before that waits
    void Say(std::string_view text);
    void SayGoodbye();
    bool IsLeftAlone() const;  // the other side has said goodbye, and this one not yet
    // Returns what the other side has said with these bytes.
    std::string Hear(std::string_view bytes);

    // What is to be sent now.
    std::string TakeOutput();

private:
    TlsStream(ssl_ctx_st* context, std::string host);
    void Shake();
    bool GoesOn(int result) const;

    std::string m_Host;     // empty on a server's side
    std::unique_ptr<ssl_st, void (*)(ssl_st*)> m_Ssl;
    std::string m_Waiting;  // said before both sides were ready
};
