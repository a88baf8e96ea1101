#include "engine/web/TcpSocket.h"

#include "engine/device/MainThread.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/web/HostSearch.h"

#include <algorithm>
#include <cerrno>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace {

// A call of Settle waits no longer than this for a peer on this machine that doesn't read what we send.
constexpr std::chrono::seconds LongestSettling(1);

std::string Reason(int error) { return std::generic_category().message(error); }

int MakeEvent() {
    const int number = ::eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    if (number < 0)
        throw std::system_error(errno, std::generic_category(), "No connection can be made");
    return number;
}

void Raise(int event) { ::eventfd_write(event, 1); }

}  // namespace

TcpSocket::Handle::~Handle() {
    if (Number >= 0)
        ::close(Number);
}

TcpSocket::TcpSocket(std::shared_ptr<HostSearch> server, Reader reader)
    : m_Server(std::move(server)),
      m_Addresses(m_Server->NextAddresses()),
      m_IsOnThisMachine(PeerClock::IsThisMachine(m_Server->Host())),
      m_Reader(std::move(reader)),
      m_Wake(MakeEvent()),
      m_HasFixedFrames(Clock::FixedFrameTime() > 0) {
    PeerClock::Greet(m_Server->Host(), m_Server->Port());
    m_Thread = std::thread([this] { Run(); });
}

void TcpSocket::WaitForConnection() {
    std::unique_lock lock(m_Mutex);
    m_Changed.wait(lock, [this] { return IsDone(); });
}

void TcpSocket::Send(std::string_view bytes) {
    std::lock_guard lock(m_Mutex);
    if (!IsConnected())
        return;
    m_Output += bytes;
    if (!Write())
        Wake();
}

bool TcpSocket::IsDelivering() {
    std::lock_guard lock(m_Mutex);
    if (!IsConnected())
        return false;
    const std::uint64_t delivered = PeerClock::BytesDelivered(m_Socket.Number);
    return std::exchange(m_Delivered, delivered) != delivered && (!m_Output.empty() || !PeerClock::IsDelivered(m_Socket.Number));
}

void TcpSocket::Close() {
    if (!m_Thread.joinable())
        return;
    m_IsClosed = true;
    Wake();
    m_Thread.join();
}

bool TcpSocket::Read(std::span<char> bytes) {
    while (!bytes.empty()) {
        if (m_IsClosed)
            return false;
        const ssize_t count = ::recv(m_Socket.Number, bytes.data(), bytes.size(), 0);
        if (count > 0) {
            m_HasNews = true;
            bytes = bytes.subspan(static_cast<std::size_t>(count));
            if (m_IsOnThisMachine)
                PeerClock::Acknowledge(m_Socket.Number);
        } else if (count == 0 || (errno != EAGAIN && errno != EINTR)) {
            m_HasFailed = count < 0;
            return false;
        } else if (!WaitForBytes()) {
            return false;
        }
    }
    return true;
}

void TcpSocket::Pause(std::chrono::milliseconds time) {
    const auto end = std::chrono::steady_clock::now() + time;
    while (!m_IsClosed && !m_HasFixedFrames) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now()).count();
        if (left <= 0)
            return;
        std::unique_lock lock(m_Mutex);
        const bool isWritten = Write();
        lock.unlock();
        // A connection that has ended would be ready at once, whatever is waited for. So Poll only gets the socket when
        // there is something to send.
        Poll(isWritten ? -1 : m_Socket.Number, POLLOUT, static_cast<int>(left));
    }
}

void TcpSocket::Tell(std::string text) {
    MainThread::Post([text = std::move(text)] { Log::Info(text); });
}

bool TcpSocket::Settle() {
    std::unique_lock lock(m_Mutex);
    if (m_Stage != Stage::Over && m_IsOnThisMachine && !IsQuiet()) {
        m_IsSettling = true;
        Wake();
        m_Changed.wait_for(lock, LongestSettling, [this] { return !m_IsSettling; });
        m_IsSettling = false;
    }
    return !m_HasNews.exchange(false) && (!IsConnected() || PeerClock::IsDelivered(m_Socket.Number));
}

// Whether there is nothing to do, as in most frames: then Settle needn't wait for the thread. Looks at the socket
// before m_IsIdle: in the other order, the thread could take bytes in between, and still be at work on them.
bool TcpSocket::IsQuiet() const {
    pollfd socket{m_Socket.Number, POLLIN, 0};
    return IsConnected() && ::poll(&socket, 1, 0) == 0 && m_IsIdle && PeerClock::IsSent(socket.fd);
}

std::vector<PeerClock::Peer> TcpSocket::Peers() {
    if (m_Stage == Stage::Over)
        return {};
    return {{m_Server->Host(), m_Server->Port()}};
}

void TcpSocket::Run() {
    std::string failure = m_Server->Failure();
    Handle socket;
    try {
        socket = Connect(failure);
    } catch (const std::exception& error) {
        failure = error.what();
    }
    if (socket) {
        {
            std::lock_guard lock(m_Mutex);
            m_Socket = std::move(socket);
            m_Stage = Stage::Connected;
            m_HasNews = true;
        }
        m_Changed.notify_all();
        m_Reader(*this);
    } else if (!m_IsClosed) {
        Tell(m_Server->Host() + ":" + std::to_string(m_Server->Port()) + ": " + failure);
    }
    std::lock_guard lock(m_Mutex);
    m_Socket = Handle();
    m_Stage = Stage::Over;
    m_HasNews = true;
    m_IsSettling = false;
    m_Changed.notify_all();
}

// Connects to the first address that accepts.
TcpSocket::Handle TcpSocket::Connect(std::string& failure) {
    for (const addrinfo* const address : m_Addresses) {
        if (m_IsClosed)
            break;
        Handle socket(::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
        const int on = 1;
        ::setsockopt(socket.Number, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        int error = ::connect(socket.Number, address->ai_addr, address->ai_addrlen) == 0 ? 0 : errno;
        if (error == EINPROGRESS) {
            while (!m_IsClosed && !Poll(socket.Number, POLLOUT, -1)) {
            }
            socklen_t size = sizeof error;
            ::getsockopt(socket.Number, SOL_SOCKET, SO_ERROR, &error, &size);
        }
        if (error == 0 && !m_IsClosed)
            return socket;
        failure = Reason(error);
    }
    return Handle();
}

// Returns true when there is something to read or the other side has ended the connection, and false after Close. Sends meanwhile,
// and tells the main thread when nothing is left to do.
bool TcpSocket::WaitForBytes() {
    while (!m_IsClosed) {
        std::unique_lock lock(m_Mutex);
        const bool isWritten = Write();
        lock.unlock();
        const bool isSettling = m_IsSettling, isSent = isSettling && isWritten && PeerClock::IsSent(m_Socket.Number);
        m_IsIdle = isWritten;
        const int ready = Poll(m_Socket.Number, isWritten ? POLLIN : POLLIN | POLLOUT, isSent ? 0 : isSettling ? 1 : -1);
        m_IsIdle = false;
        if (ready & ~POLLOUT)
            return true;
        if (isSent) {
            lock.lock();
            m_IsSettling = false;
            m_Changed.notify_all();
        }
    }
    return false;
}

// Sends what the system takes now. False when something is left. The caller has to hold m_Mutex.
bool TcpSocket::Write() {
    std::size_t sent = 0;
    while (sent < m_Output.size()) {
        const ssize_t count = ::send(m_Socket.Number, m_Output.data() + sent, m_Output.size() - sent, MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0 && errno == EAGAIN)
            break;
        // After an error, reading finds out that the connection has ended.
        sent = count < 0 ? m_Output.size() : sent + static_cast<std::size_t>(count);
        m_HasNews = true;
    }
    m_Output.erase(0, sent);
    return m_Output.empty();
}

void TcpSocket::Wake() { Raise(m_Wake.Number); }

// Waits until a file descriptor is ready, and returns for which events. 0 when the time is over, or the main thread calls Wake.
int TcpSocket::Poll(int file, short events, int timeoutMs) {
    pollfd files[] = {{file, events, 0}, {m_Wake.Number, POLLIN, 0}};
    ::poll(files, 2, timeoutMs);
    if (files[1].revents) {
        eventfd_t count = 0;
        ::eventfd_read(m_Wake.Number, &count);
    }
    return files[0].revents;
}
