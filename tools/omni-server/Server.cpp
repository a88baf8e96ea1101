/*
 * Runs one poll loop that accepts clients, reads their bytes and sends what the protocol objects
 * queue. Input doesn't reach a protocol directly: Collect only sets flags, Advance turns them into
 * actions in a map ordered by time and runs those that are due, and Flush sends what they queued.
 * The clock follows real time until a keeper connects; then it moves only by the times that
 * keepers send. A failed set-up call throws, while a failure on one connection marks it as broken,
 * and RemoveFinished drops it at the end of the turn with its actions and ports.
 */
#include "tools/omni-server/Server.h"

#include <linux/sockios.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/sendfile.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cmath>
#include <cstddef>
#include <cstdio>
#include <cstring>
#include <system_error>
#include <utility>

namespace {

// A client that has not taken its bytes after this long, while the clock waits for it, is taken for dead.
constexpr auto Patience = std::chrono::seconds(30);

Time RealTime() { return std::chrono::steady_clock::now().time_since_epoch(); }

int Check(int result, const std::string& what) {
    if (result < 0)
        throw std::system_error(errno, std::generic_category(), what);
    return result;
}

std::unique_ptr<Descriptor> OpenSocket(int family) {
    return std::make_unique<Descriptor>(Check(socket(family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), "cannot make a socket"));
}

std::unique_ptr<Descriptor> Accept(const Descriptor& listener) {
    const int socket = accept4(listener.Number(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    return socket < 0 ? nullptr : std::make_unique<Descriptor>(socket);
}

// Takes a port on this machine, a free one for 0, and returns its number. It doesn't accept connections yet.
int TakePort(const Descriptor& listener, int port) {
    const std::string what = "cannot listen on port " + std::to_string(port);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(uint16_t(port));
    socklen_t size = sizeof address;
    Check(bind(listener.Number(), reinterpret_cast<sockaddr*>(&address), size), what);
    Check(getsockname(listener.Number(), reinterpret_cast<sockaddr*>(&address), &size), what);
    return ntohs(address.sin_port);
}

// Appends all that a socket holds. False once the other side has ended.
bool ReadAll(const Descriptor& socket, std::string& input) {
    char buffer[65536];
    // EAGAIN means that the socket is drained but still open; 0 or another error is the end. Bytes
    // read before the end stay in `input` even if the result is false, so a last request isn't
    // lost.
    for (;;) {
        const ssize_t count = recv(socket.Number(), buffer, sizeof buffer, 0);
        if (count > 0)
            input.append(buffer, size_t(count));
        else if (count == 0 || (errno != EAGAIN && errno != EINTR))
            return false;
        else if (errno == EAGAIN)
            return true;
    }
}

bool HasEvent(const Descriptor& socket, short events) {
    // No events are asked for, since poll reports POLLHUP and POLLERR unasked. With the timeout 0
    // it returns at once.
    pollfd entry{socket.Number(), 0, 0};
    return poll(&entry, 1, 0) > 0 && (entry.revents & events);
}

}  // namespace

Time Seconds(double seconds) { return Time(std::llround(seconds * 1e9)); }

Descriptor::~Descriptor() { close(m_Number); }

Bytes Bytes::Of(std::string text) {
    // Taken before the move below, which leaves `text` without its content.
    const uint64_t size = text.size();
    return {std::make_shared<const std::string>(std::move(text)), nullptr, 0, size};
}

Bytes Bytes::Of(std::shared_ptr<const Descriptor> file, uint64_t size) { return {nullptr, std::move(file), 0, size}; }

// Both parts share the text or file, so nothing is copied. Of 10 bytes, Take(4) returns offset 0
// and size 4, and leaves offset 4 and size 6.
Bytes Bytes::Take(uint64_t size) {
    Bytes first = *this;
    first.Size = std::min(size, Size);
    Offset += first.Size;
    Size -= first.Size;
    return first;
}

void Connection::Send(Bytes bytes) {
    // An empty piece must not be queued: sending it would give 0, which Flush takes for a broken
    // connection.
    if (bytes.Size > 0)
        m_Output.push_back(std::move(bytes));
}

// While an action runs, m_Now is the time at which it was due, so delays add up exactly: an action
// due at 1 s that asks for 0.5 s more gets 1.5 s, even if Advance is on its way to 3 s. m_Pending
// keeps a connection whose client has ended until its actions have run.
void Connection::After(Time delay, std::function<void()> action) {
    ++m_Pending;
    m_Server->m_Actions.emplace(m_Server->m_Now + delay, Server::Action{this, [this, action = std::move(action)] {
                                                                            --m_Pending;
                                                                            action();
                                                                        }});
}

Time Connection::Now() const { return m_Server->Now(); }

void Connection::Log(const std::string& method, const std::string& path, int status, uint64_t size) const {
    std::fprintf(stderr, "%.3f %s %s %d %ju\n", double(Now().count()) / 1e9, method.c_str(), path.c_str(), status, uintmax_t(size));
}

void Connection::Receive() {
    // After the end, recv would return 0 again and again, and OnEnded would run more than once.
    if (m_PeerEnded)
        return;
    const size_t before = Input.size();
    m_PeerEnded = m_HasNewEnd = !ReadAll(*m_Socket, Input);
    if (Input.size() == before)
        return;
    if (m_Closing)
        Input.clear();
    else
        m_HasNews = true;
    // Acknowledges the bytes at once: a client that controls the clock waits for that before its next frame.
    const int on = 1;
    // Linux doesn't keep this option on for good, so it is set again after each read.
    setsockopt(m_Socket->Number(), IPPROTO_TCP, TCP_QUICKACK, &on, sizeof on);
}

void Connection::Learn() {
    if (std::exchange(m_IsNew, false))
        OnOpened();
    if (std::exchange(m_HasNews, false))
        OnInput();
    if (std::exchange(m_HasNewEnd, false))
        OnEnded();
}

void Connection::Flush() {
    while (!m_Output.empty() && !m_Broken) {
        Bytes& next = m_Output.front();
        ssize_t count;
        if (next.Text) {
            // If another piece follows, the kernel may hold back a partly filled packet, so that a
            // short head and its body can travel together in spite of TCP_NODELAY.
            const int more = m_Output.size() > 1 ? MSG_MORE : 0;
            count = send(m_Socket->Number(), next.Text->data() + next.Offset, next.Size, MSG_NOSIGNAL | more);
        } else {
            // With an offset of its own, sendfile leaves the file's position alone, so several
            // connections can share one descriptor.
            off_t offset = off_t(next.Offset);
            count = sendfile(m_Socket->Number(), next.File->Number(), &offset, next.Size);
        }
        if (count < 0 && errno == EAGAIN)
            return;
        if (count < 0 && errno == EINTR)
            continue;
        if (count <= 0) {   // 0: the file has become shorter than it was announced
            m_Broken = true;
            return;
        }
        next.Take(uint64_t(count));
        if (next.Size == 0)
            m_Output.pop_front();
    }
    // Ends only the sending side, after the last byte. The connection stays until the client has
    // ended, too, or it breaks.
    if (m_Closing && m_Output.empty() && !m_ShutDown) {
        shutdown(m_Socket->Number(), SHUT_WR);
        m_ShutDown = true;
    }
}

bool Connection::IsDelivered() const {
    if (m_Broken)
        return true;
    // SIOCOUTQ counts the bytes that the other side has not acknowledged. It knows nothing of
    // m_Output, which therefore has to be empty first.
    int unconfirmed = 0;
    if (m_Output.empty() && ioctl(m_Socket->Number(), SIOCOUTQ, &unconfirmed) == 0 && unconfirmed == 0)
        return true;
    return HasEvent(*m_Socket, POLLHUP | POLLERR);
}

// The client's end is not enough: one that sends a request and then closes its sending side still
// gets a reply that waits in After or m_Output.
bool Connection::IsOver() const { return m_Broken || (m_PeerEnded && m_Output.empty() && m_Pending == 0 && !m_HasNews && !m_HasNewEnd); }

int Server::Listen(int port, Protocol protocol) {
    Port opened{OpenSocket(AF_INET), OpenSocket(AF_UNIX), std::move(protocol)};
    if (port != 0) {
        const int on = 1;
        setsockopt(opened.Clients->Number(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    }
    port = TakePort(*opened.Clients, port);

    // Clients connect to this socket to control the clock. It listens before the port does, so that no client misses it.
    sockaddr_un meeting{};
    meeting.sun_family = AF_UNIX;
    const std::string name = "omni-server:" + std::to_string(port);
    std::memcpy(meeting.sun_path + 1, name.data(), name.size());
    // The first byte of sun_path stays 0, which makes the name abstract: no file appears. Such a
    // name ends where the size says, so this must be exact: for port 40000 it is 2 + 1 + 17 = 20.
    const auto size = socklen_t(offsetof(sockaddr_un, sun_path) + 1 + name.size());
    const std::string what = "cannot listen on port " + std::to_string(port);
    Check(bind(opened.Keepers->Number(), reinterpret_cast<sockaddr*>(&meeting), size), what);
    Check(listen(opened.Keepers->Number(), SOMAXCONN), what);
    Check(listen(opened.Clients->Number(), SOMAXCONN), what);

    m_Ports.push_back(std::move(opened));
    return port;
}

int Connection::OpenPort(Server::Protocol protocol) {
    // Protocol handlers run from Advance, where no loop goes through m_Ports, so the list may
    // change here.
    std::erase_if(m_Server->m_Ports, [this](const auto& port) { return port.Owner == this; });
    Server::Port opened{OpenSocket(AF_INET), nullptr, std::move(protocol), this};
    const int port = TakePort(*opened.Clients, 0);
    Check(listen(opened.Clients->Number(), 1), "cannot listen");
    m_Server->m_Ports.push_back(std::move(opened));
    return port;
}

void Server::Run() {
    // Makes RealTime() - m_RealStart equal to m_Now at this moment, so the clock goes on from
    // where it stands.
    m_RealStart = RealTime() - m_Now;
    for (;;) {
        Sleep();
        Collect();
        // Only after reading: a client that controls the clock connects here before it sends a request. So once its request has
        // been read, it is known as a keeper, and the reply doesn't come too early.
        AcceptKeepers();
        if (m_Keepers.empty())
            Advance(RealTime() - m_RealStart);
        else
            HearKeepers();
        for (auto& connection : m_Connections)
            connection->Flush();
        RemoveFinished();
    }
}

void Server::Sleep() {
    std::vector<pollfd> entries;
    for (const Port& port : m_Ports) {
        entries.push_back({port.Clients->Number(), POLLIN, 0});
        if (port.Keepers)
            entries.push_back({port.Keepers->Number(), POLLIN, 0});
    }
    for (const auto& keeper : m_Keepers)
        entries.push_back({keeper->Socket->Number(), POLLIN, 0});
    for (const auto& connection : m_Connections) {
        // A socket whose client has ended is always readable and one with room is always writable,
        // so asking for these without need would make the loop spin.
        const int events = (connection->m_PeerEnded ? 0 : POLLIN) | (connection->m_Output.empty() ? 0 : POLLOUT);
        if (events)
            entries.push_back({connection->m_Socket->Number(), short(events), 0});
    }
    timespec timeout{};
    const bool timed = m_Keepers.empty() && !m_Actions.empty();
    if (timed) {
        // An overdue action would give a negative time, which ppoll rejects. 1.5 s becomes 1 s and
        // 500000000 ns.
        const Time left = std::max(Time(0), m_Actions.begin()->first - (RealTime() - m_RealStart));
        timeout = {time_t(left.count() / 1000000000), long(left.count() % 1000000000)};
    }
    ppoll(entries.data(), entries.size(), timed ? &timeout : nullptr, nullptr);
}

void Server::Collect() {
    for (const Port& port : m_Ports) {
        while (auto socket = Accept(*port.Clients)) {
            const int on = 1;
            setsockopt(socket->Number(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
            // Server and socket are set only after the object is made, so its constructor can't
            // use Now, After or OpenPort yet. OnOpened can.
            auto connection = port.Speak();
            connection->m_Server = this;
            connection->m_Socket = std::move(socket);
            m_Connections.push_back(std::move(connection));
        }
    }
    for (auto& connection : m_Connections)
        connection->Receive();
}

void Server::AcceptKeepers() {
    for (const Port& port : m_Ports)
        while (auto socket = port.Keepers ? Accept(*port.Keepers) : nullptr)
            m_Keepers.push_back(std::make_unique<Keeper>(Keeper{std::move(socket), {}}));
}

void Server::HearKeepers() {
    for (auto& keeper : m_Keepers) {
        bool open = ReadAll(*keeper->Socket, keeper->Input);
        for (size_t end; open && (end = keeper->Input.find('\n')) != std::string::npos; keeper->Input.erase(0, end + 1)) {
            double seconds = 0;
            const char* last = keeper->Input.data() + end;
            const auto [rest, error] = std::from_chars(keeper->Input.data(), last, seconds);
            // The whole line must be a number: "1.5" passes, "1.5s" and "-1" don't. The upper
            // limit keeps the time, at most 1e18 ns, within 64 bits.
            open = error == std::errc() && rest == last && seconds >= 0 && seconds < 1e9;
            if (!open)
                std::fprintf(stderr, "not a time: %s\n", keeper->Input.substr(0, end).c_str());
            else {
                Obey(Seconds(seconds));
                open = send(keeper->Socket->Number(), "ok\n", 3, MSG_NOSIGNAL) == 3;
            }
        }
        if (!open)
            keeper->Socket.reset();
    }
    std::erase_if(m_Keepers, [](const auto& keeper) { return !keeper->Socket; });
    if (m_Keepers.empty()) {
        m_IsSet = false;
        m_RealStart = RealTime() - m_Now;
    }
}

void Server::Obey(Time time) {
    if (!m_IsSet) {
        // The clock is set to the client's time. Waiting actions move with it, so that they still wait as long as before.
        std::multimap<Time, Action> moved;
        // If the clock stands at 100 s and the keeper says 5, an action due at 103 s moves to 8 s.
        // All move by the same amount, so their order stays.
        for (auto& [due, action] : m_Actions)
            moved.emplace_hint(moved.end(), due + (time - m_Now), std::move(action));
        m_Actions = std::move(moved);
        m_Now = time;
        m_IsSet = true;
    }
    // Reads again, so that what the client sent before its time line is handled in this step and
    // not in the next.
    Collect();
    Advance(std::max(time, m_Now));
    Deliver();
}

void Server::Advance(Time time) {
    // News is handled at the new time, after the actions already due by then, and in the order of
    // acceptance. The order in which the bytes came in doesn't matter, which keeps runs alike.
    for (auto& connection : m_Connections) {
        if (connection->m_IsNew || connection->m_HasNews || connection->m_HasNewEnd)
            m_Actions.emplace(time, Action{connection.get(), [connection = connection.get()] { connection->Learn(); }});
    }
    while (!m_Actions.empty() && m_Actions.begin()->first <= time) {
        // Taken out of the map before it runs, since it may add actions itself. Those due by
        // `time` still run in this loop.
        const auto next = m_Actions.extract(m_Actions.begin());
        m_Now = std::max(m_Now, next.key());
        try {
            next.mapped().Run();
        } catch (const std::exception& error) {  // such as for an FTP command after QUIT, which has ended TLS
            std::fprintf(stderr, "a client is cut off: %s\n", error.what());
            next.mapped().Owner->m_Broken = true;
        }
    }
    m_Now = time;
}

void Server::Deliver() {
    const auto isWaiting = [](const auto& connection) {
        connection->Flush();
        return !connection->IsDelivered();
    };
    const Time end = RealTime() + Patience;
    while (std::any_of(m_Connections.begin(), m_Connections.end(), isWaiting)) {
        if (RealTime() > end) {
            // Only those still waiting are given up. A broken connection counts as delivered, so
            // the next call doesn't wait for it again.
            for (auto& connection : m_Connections)
                connection->m_Broken |= isWaiting(connection);
            return;
        }
        const timespec moment{0, 20000};
        nanosleep(&moment, nullptr);
    }
}

void Server::RemoveFinished() {
    std::erase_if(m_Connections, [this](const auto& connection) {
        if (!connection->IsOver())
            return false;
        // Actions hold plain pointers to their connection, so they have to go before it is
        // destroyed. Here this concerns those of broken connections.
        std::erase_if(m_Actions, [&](const auto& entry) { return entry.second.Owner == connection.get(); });
        std::erase_if(m_Ports, [&](const auto& port) { return port.Owner == connection.get(); });
        return true;
    });
}
