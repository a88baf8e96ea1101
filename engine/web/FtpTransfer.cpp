#include "engine/web/FtpTransfer.h"

#include "engine/base/Text.h"
#include "engine/codec/TlsStream.h"
#include "engine/web/PeerClock.h"
#include "engine/web/Transfers.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <netinet/in.h>
#include <optional>
#include <stdexcept>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace {

// Time-outs in seconds: for all answers together until the file is on its way; for a file that stands still; for the answer after it.
constexpr double PatienceBefore = 100, PatienceDuring = 300, PatienceAfter = 100;
// When the file's connection breaks, the server has this many seconds to say why.
constexpr double PatienceAfterFailure = 5;

constexpr std::size_t Piece = 256 * 1024;
constexpr std::size_t LongestAnswer = 64 * 1024;

// Takes a name or password out of an error, which is logged: servers like to repeat whom they have refused.
std::string Without(const std::string& secret, std::string text) {
    for (std::size_t at = 0; !secret.empty() && (at = text.find(secret, at)) != text.npos; at += 3)
        text.replace(at, secret.size(), "***");
    return text;
}

bool IsNoErrorYet(int error) { return error == EAGAIN || error == EINTR || error == EINPROGRESS; }

}  // namespace

// The control connection or that of the file, plain or with TLS.
class FtpTransfer::Link {
public:
    // The socket must be non-blocking.
    Link(int socket, std::set<int>& localSockets) : m_Socket(socket), m_LocalSockets(localSockets) {}
    ~Link() { Close(); }
    Link(const Link&) = delete;

    int Socket() const { return m_Socket; }  // -1 when the connection is over
    bool HasFailed() const { return m_HasFailed; }
    TlsStream* Tls() { return m_Tls ? &*m_Tls : nullptr; }

    void BeginTls(TlsStream tls) {
        // An attacker between both sides could have sent these bytes before TLS. Read later, they would pass for encrypted ones.
        if (!Heard.empty())
            throw std::runtime_error("The server talks before it is safe.");
        m_Tls.emplace(std::move(tls));
        m_Output += m_Tls->TakeOutput();
    }

    void Say(std::string_view text) {
        if (!m_Tls) {
            m_Output += text;
            return;
        }
        m_Tls->Say(text);
        m_Output += m_Tls->TakeOutput();
    }
    // Ends this side's output, once all of it is sent. The other side may still send.
    void SayGoodbye() {
        if (m_Tls) {
            m_Tls->SayGoodbye();
            m_Output += m_Tls->TakeOutput();
        }
        m_HasSaidGoodbye = true;
    }
    // Whether the system has taken all output, and more can be sent.
    bool IsSent() const { return m_Output.empty() && (!m_Tls || m_Tls->IsReady()); }

    // Receives what has come, up to about a Piece, and sends what the system takes now. Never waits.
    void Exchange() {
        if (m_Socket >= 0)
            Receive();
        if (m_Socket >= 0)
            Send();
    }

    void AddTo(std::vector<pollfd>& sockets) const {
        if (m_Socket >= 0)
            sockets.push_back({m_Socket, static_cast<short>(m_Output.empty() ? POLLIN : POLLIN | POLLOUT), 0});
    }

    std::string Heard;  // what was received, and not taken from here yet

private:
    void Receive() {
        char buffer[64 * 1024];
        for (std::size_t received = 0; received < Piece;) {
            const ssize_t count = recv(m_Socket, buffer, sizeof buffer, 0);
            if (count <= 0) {
                if (count == 0 || !IsNoErrorYet(errno))
                    Close(count < 0);
                return;
            }
            received += static_cast<std::size_t>(count);
            const std::string_view bytes(buffer, static_cast<std::size_t>(count));
            if (m_Tls) {
                Heard += m_Tls->Hear(bytes);
                m_Output += m_Tls->TakeOutput();
            } else {
                Heard += bytes;
            }
        }
    }

    void Send() {
        while (!m_Output.empty()) {
            const ssize_t count = send(m_Socket, m_Output.data(), m_Output.size(), MSG_NOSIGNAL);
            if (count < 0) {
                if (!IsNoErrorYet(errno))
                    Close(true);
                return;
            }
            m_Output.erase(0, static_cast<std::size_t>(count));
        }
        if (std::exchange(m_HasSaidGoodbye, false))
            shutdown(m_Socket, SHUT_WR);
    }

    void Close(bool hasFailed = false) {
        if (m_Socket < 0)
            return;
        m_HasFailed = hasFailed;
        m_LocalSockets.erase(m_Socket);
        close(std::exchange(m_Socket, -1));
    }

    int m_Socket;
    std::set<int>& m_LocalSockets;
    std::optional<TlsStream> m_Tls;
    std::string m_Output;
    bool m_HasFailed = false;
    bool m_HasSaidGoodbye = false;
};

FtpTransfer::FtpTransfer(Transfer& transfer, int socket, std::set<int>& localSockets)
    : m_What(transfer),
      m_LocalSockets(localSockets),
      m_Control(std::make_unique<Link>(socket, localSockets)),
      m_HasCome([] { return true; }),
      m_Talk(Converse()) {
    GiveTime(PatienceBefore);
}

FtpTransfer::~FtpTransfer() { m_Talk.Handle.destroy(); }

FtpTransfer::Talk FtpTransfer::Converse() {
    const auto tls = [this] {
        const std::string& host = m_What.Peer.Host;
        return TlsStream::ToServer(host.starts_with('[') ? host.substr(1, host.size() - 2) : host, m_What.TrustedCertificate);
    };
    if (m_What.Cover == Transfer::Tls::FromTheStart)
        m_Control->BeginTls(tls());
    co_await Hear("2");
    if (m_What.Cover == Transfer::Tls::BeforeLogin) {
        co_await Ask("AUTH TLS", "2");
        m_Control->BeginTls(tls());
    }

    const bool isGuest = m_What.Login.Name.empty();
    co_await Ask("USER " + (isGuest ? "anonymous" : m_What.Login.Name), "23");
    if (m_Answer.Code / 100 == 3)
        co_await Ask("PASS " + (isGuest ? "anonymous@" : m_What.Login.Password), "2");
    if (m_Control->Tls()) {
        co_await Ask("PBSZ 0", "2");
        co_await Ask("PROT P", "2");
    }
    co_await Ask("TYPE I", "2");

    sockaddr_storage server{};
    socklen_t size = sizeof server;
    getpeername(m_Control->Socket(), reinterpret_cast<sockaddr*>(&server), &size);
    // PASV has no room for the addresses of IPv6.
    co_await Ask(server.ss_family == AF_INET6 ? "EPSV" : "PASV", "2");
    OpenData(server);

    const bool isUpload = m_What.What == Transfer::Method::Put;
    co_await Ask((isUpload ? "STOR " : "RETR ") + m_What.File, "1");
    if (m_Control->Tls())
        m_Data->BeginTls(m_Control->Tls()->Beside());
    GiveTime(PatienceDuring);
    co_await Until{*this, [this, isUpload] { return isUpload ? SendSome() : ReceiveSome(); }};
    GiveTime(PatienceAfter);
    co_await Hear("2");
    if (IsBrokenOff() || (isUpload && !HasSentAll()))
        throw std::runtime_error("The server has broken off the transfer");
    m_Control->Say("QUIT\r\n");
}

FtpTransfer::Until FtpTransfer::Ask(const std::string& command, std::string_view goodKinds) {
    m_Control->Say(command + "\r\n");
    return Hear(goodKinds);
}

FtpTransfer::Until FtpTransfer::Hear(std::string_view goodKinds) {
    return {*this, [this, goodKinds] { return TakeAnswer(goodKinds); }};
}

// Takes a whole answer, if there is one. Throws when the first digit, its kind, is not in `goodKinds`. An answer that
// begins with "220-" ends with a line that begins with "220 ".
bool FtpTransfer::TakeAnswer(std::string_view goodKinds) {
    std::string& heard = m_Control->Heard;
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const bool hasCode = heard.size() > 3 && std::all_of(heard.begin(), heard.begin() + 3, isDigit);
    std::size_t end = heard.find('\n');
    if (end != heard.npos && hasCode && heard[3] == '-') {
        const std::size_t last = heard.find("\n" + heard.substr(0, 3) + " ");
        end = last == heard.npos ? last : heard.find('\n', last + 1);
    }
    if (end == heard.npos) {
        if (m_Control->Socket() < 0)
            throw std::runtime_error("The server has hung up");
        return false;
    }
    if (!hasCode)
        throw std::runtime_error("This is no FTP server");
    m_Answer = {std::stoi(heard.substr(0, 3)), std::string(Trim(std::string_view(heard).substr(0, end)))};
    heard.erase(0, end + 1);
    if (goodKinds.find(m_Answer.Text[0]) == goodKinds.npos) {
        m_What.Reply.Status = m_Answer.Code;
        throw std::runtime_error(m_Answer.Text);
    }
    return true;
}

// Connects to the port that the server has just named, but at the address of the control connection: a hostile server
// could name another machine's.
void FtpTransfer::OpenData(sockaddr_storage server) {
    const std::string& text = m_Answer.Text;
    unsigned port = 0, high = 0, low = 0;
    // Servers differ in the text before the numbers, and not all put brackets around them.
    for (const char* at = text.c_str(); *at && port == 0; ++at) {
        if (std::sscanf(at, "%*u,%*u,%*u,%*u,%u,%u", &high, &low) == 2)
            port = high * 256 + low;
        else
            std::sscanf(at, "|||%u|", &port);
    }
    if (port == 0 || port > 0xFFFF)
        throw std::runtime_error("The server's answer makes no sense: " + text);

    if (server.ss_family == AF_INET6)
        reinterpret_cast<sockaddr_in6&>(server).sin6_port = htons(static_cast<std::uint16_t>(port));
    else
        reinterpret_cast<sockaddr_in&>(server).sin_port = htons(static_cast<std::uint16_t>(port));
    const int socket = ::socket(server.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (socket < 0)
        throw std::system_error(errno, std::generic_category());
    m_Data = std::make_unique<Link>(socket, m_LocalSockets);
    if (m_LocalSockets.contains(m_Control->Socket()))
        m_LocalSockets.insert(socket);
    // Doesn't wait. Errors show when the first byte is sent or received.
    connect(socket, reinterpret_cast<const sockaddr*>(&server), sizeof server);
}

bool FtpTransfer::SendSome() {
    // A server that refuses the rest of the file answers before all of it is sent.
    if (m_Data->Socket() < 0 || !m_Control->Heard.empty())
        return true;
    if (!m_Data->IsSent())
        return false;
    const std::string_view rest = std::string_view(*m_What.Payload).substr(m_Sent);
    if (rest.empty()) {
        m_Data->SayGoodbye();
        return true;
    }
    m_What.Progress = static_cast<float>(m_Sent) / static_cast<float>(m_What.Payload->size());
    m_Data->Say(rest.substr(0, Piece));
    m_Sent += std::min(rest.size(), Piece);
    GiveTime(PatienceDuring);
    return false;
}

bool FtpTransfer::ReceiveSome() {
    if (std::string& heard = m_Data->Heard; !heard.empty()) {
        if (std::ssize(m_Received) + std::ssize(heard) > Transfer::LargestUnannouncedBody)
            throw std::runtime_error("The reply is too large");
        m_Received += heard;
        heard.clear();
        m_What.Progress = Transfer::ProgressWithoutLength(m_Received.size());
        GiveTime(PatienceDuring);
    }
    // Some servers only close a connection with TLS once both sides have said goodbye.
    if (m_Data->Tls() && m_Data->Tls()->IsLeftAlone())
        m_Data->SayGoodbye();
    return m_Data->Socket() < 0;
}

bool FtpTransfer::HasSentAll() const { return m_Sent == m_What.Payload->size() && m_Data->IsSent(); }

// Whether the file's own connection has ended too early.
bool FtpTransfer::IsBrokenOff() const {
    if (!m_Data)
        return false;
    return m_What.What == Transfer::Method::Put ? m_Data->Socket() < 0 && !HasSentAll() : m_Data->HasFailed();
}

void FtpTransfer::GiveTime(double seconds) { m_Deadline = PeerClock::Seconds() + seconds; }

bool FtpTransfer::GoOn() {
    try {
        for (;;) {
            m_Control->Exchange();
            if (m_Control->Heard.size() > LongestAnswer)  // checked here, as nobody takes answers while the file is transferred
                throw std::runtime_error("The server's answer is too long");
            if (m_Data)
                m_Data->Exchange();
            if (m_Talk.Handle.done()) {
                End({});
                return false;
            }
            if (!m_HasCome())
                break;
            m_Talk.Handle.resume();
        }
        if (IsBrokenOff())
            m_Deadline = std::min(m_Deadline, PeerClock::Seconds() + PatienceAfterFailure);
        if (PeerClock::Seconds() >= m_Deadline)
            throw std::runtime_error(IsBrokenOff() ? "The server has broken off the transfer" : "The server has not answered in time");
        return true;
    } catch (const std::exception& error) {
        End(error.what());
        return false;
    }
}

void FtpTransfer::AddSockets(std::vector<pollfd>& sockets) const {
    m_Control->AddTo(sockets);
    if (m_Data)
        m_Data->AddTo(sockets);
}

void FtpTransfer::End(std::string error) {
    WebReply& reply = m_What.Reply;
    if (error.empty()) {
        reply.Status = m_Answer.Code;
        reply.Body = std::make_shared<const std::string>(m_What.What == Transfer::Method::Put ? m_Answer.Text : std::move(m_Received));
        m_What.Progress = 1;
    }
    reply.Error = Without(m_What.Login.Name, Without(m_What.Login.Password, std::move(error)));
    m_What.HasEnded = true;
}
