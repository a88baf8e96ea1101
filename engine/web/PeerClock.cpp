#include "engine/web/PeerClock.h"

#include "engine/log/Log.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <linux/sockios.h>
#include <linux/tcp.h>
#include <map>
#include <memory>
#include <netinet/in.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

namespace PeerClock {
namespace {

constexpr int AnswerTimeoutMs = 60'000;
constexpr int SynSent = 2;  // TCP_SYN_SENT; its header can't be included beside the one that has all of tcp_info

// The connection through which one server process is told the time. It serves all ports of that process.
class Server {
public:
    static std::shared_ptr<Server> Connect(int port) {
        sockaddr_un address{AF_UNIX, {}};
        const int length = std::snprintf(address.sun_path + 1, sizeof address.sun_path - 1, "omni-server:%d", port);
        const int socket = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
        if (socket < 0)
            return nullptr;
        auto server = std::make_shared<Server>(socket);
        if (::connect(socket, reinterpret_cast<sockaddr*>(&address), offsetof(sockaddr_un, sun_path) + 1 + length) != 0)
            return nullptr;
        ucred process{};
        socklen_t size = sizeof process;
        ::getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &process, &size);
        server->m_Process = process.pid;
        return server;
    }

    explicit Server(int socket) : m_Socket(socket) {}
    ~Server() { ::close(m_Socket); }
    Server(const Server&) = delete;

    pid_t Process() const { return m_Process; }

    // Tells the server the time, and waits until it has done what is due by then. False when the server has gone or doesn't answer.
    bool Tell(double seconds) {
        char line[64];
        const int length = std::snprintf(line, sizeof line, "%.9f\n", seconds);
        if (::send(m_Socket, line, length, MSG_NOSIGNAL) != length)
            return false;
        char answer = 0;
        while (answer != '\n') {
            pollfd ready{m_Socket, POLLIN, 0};
            const int count = ::poll(&ready, 1, AnswerTimeoutMs);
            if (count == 0)
                Log::Error("A server on this machine keeps our clock but does not answer; frames go on without it.");
            if (count == 0 || (count < 0 && errno != EINTR))
                return false;
            if (count > 0 && ::recv(m_Socket, &answer, 1, 0) <= 0)
                return false;
        }
        return true;
    }

private:
    int m_Socket;
    pid_t m_Process = 0;
};

struct State {
    std::vector<Partner*> Partners;
    std::map<int, std::shared_ptr<Server>> Servers;  // by port
    bool IsOn = false;
    bool IsKept = false;
    double Frame = 1.0 / 60;  // length of the latest one
    double Now = 0;           // the engine's real time since start
    double Ahead = 0;         // the time that PassMoment has let pass besides
};

// Never destroyed: partners may be statics.
State& Get() {
    static State* state = new State;
    return *state;
}

// The server behind a port, null when it does not keep our clock.
std::shared_ptr<Server> Find(std::string_view host, int port) {
    if (!IsThisMachine(host))
        return nullptr;
    auto& servers = Get().Servers;
    if (auto known = servers.find(port); known != servers.end())
        return known->second;
    auto server = Server::Connect(port);
    if (!server)
        return nullptr;
    for (const auto& [otherPort, other] : servers) {
        if (other->Process() == server->Process())
            return servers[port] = other;
    }
    // Tells it the time before the first bytes of the connection arrive, so that it handles them by our clock.
    if (!server->Tell(Get().Now + Get().Ahead))
        return nullptr;
    return servers[port] = server;
}

void Forget(const std::shared_ptr<Server>& server) {
    std::erase_if(Get().Servers, [&](const auto& entry) { return entry.second == server; });
}

bool SettlePartners() {
    bool hasNothingHappened = true;
    for (Partner* partner : Get().Partners)
        hasNothingHappened &= partner->Settle();
    return hasNothingHappened;
}

// Waits until the peers have what we have sent, tells them the time, so that they do what is due, and takes in what they send.
// Returns whether all peers keep our clock.
bool Exchange() {
    State& state = Get();
    SettlePartners();
    bool isKept = true;
    std::vector<std::shared_ptr<Server>> servers;
    for (Partner* partner : state.Partners) {
        for (const Peer& peer : partner->Peers()) {
            auto server = Find(peer.Host, peer.Port);
            if (!server)
                isKept = false;
            else if (std::find(servers.begin(), servers.end(), server) == servers.end())
                servers.push_back(server);
        }
    }
    if (servers.empty())
        return isKept;

    // Until nothing more happens at this time: a reply may have led to another request. Peers that go on for ever, or
    // leave bytes unread, do not stop us for long.
    const auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(1);
    do {
        for (const auto& server : servers) {
            if (!server->Tell(state.Now + state.Ahead)) {
                Forget(server);
                return false;
            }
        }
    } while (!SettlePartners() && std::chrono::steady_clock::now() < latest);
    return isKept;
}

// What Seconds returns; negative for real time, which counts until the first frame of a fixed length.
std::atomic<double> s_Seconds = -1;

tcp_info InfoOf(int socket) {
    tcp_info info{};
    socklen_t size = sizeof info;
    ::getsockopt(socket, IPPROTO_TCP, TCP_INFO, &info, &size);
    return info;
}

int Amount(int socket, unsigned long what) {
    int bytes = 0;
    ::ioctl(socket, what, &bytes);
    return bytes;
}

}  // namespace

bool Advance(double seconds) {
    State& state = Get();
    state.IsOn = true;
    if (seconds > state.Now)
        state.Frame = seconds - state.Now;
    state.Now = seconds;
    s_Seconds = state.Now + state.Ahead;
    return state.IsKept = Exchange();
}

double PassMoment() {
    State& state = Get();
    double seconds = state.Frame;
    if (!state.IsKept) {
        const auto start = std::chrono::steady_clock::now();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }
    if (state.IsOn) {
        state.Ahead += seconds;
        s_Seconds = state.Now + state.Ahead;
    }
    if (state.IsKept)
        state.IsKept = Exchange();
    return seconds;
}

double Seconds() {
    const double seconds = s_Seconds;
    return seconds >= 0 ? seconds : std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

bool IsKept() { return Get().IsKept; }

void Greet(std::string_view host, int port) {
    if (Get().IsOn)
        Find(host, port);
}

Partner::Partner() { Get().Partners.push_back(this); }
Partner::~Partner() { std::erase(Get().Partners, this); }

bool IsThisMachine(std::string_view host) { return host == "127.0.0.1" || host == "localhost"; }

bool IsSent(int socket) { return InfoOf(socket).tcpi_state != SynSent && Amount(socket, SIOCOUTQNSD) == 0; }
bool IsDelivered(int socket) { return Amount(socket, SIOCOUTQ) == 0; }

std::uint64_t BytesMoved(int socket) {
    const tcp_info info = InfoOf(socket);
    return info.tcpi_bytes_sent + info.tcpi_bytes_received;
}

std::uint64_t BytesDelivered(int socket) { return InfoOf(socket).tcpi_bytes_acked; }

void Acknowledge(int socket) {
    const int on = 1;
    ::setsockopt(socket, IPPROTO_TCP, TCP_QUICKACK, &on, sizeof on);
}

}  // namespace PeerClock
