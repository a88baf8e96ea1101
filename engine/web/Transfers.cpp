#include "engine/web/Transfers.h"

#include "engine/base/Files.h"
#include "engine/web/FtpTransfer.h"
#include "engine/web/HttpText.h"

#include <algorithm>
#include <arpa/inet.h>
#include <csignal>
#include <curl/curl.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <new>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// libcurl is loaded with the first transfer: it needs thirty other libraries, for which the first picture shouldn't wait.
struct CurlLibrary {
#define CURL_FUNCTION(name) decltype(&::curl_##name) const name = reinterpret_cast<decltype(&::curl_##name)>(Find("curl_" #name))
    CURL_FUNCTION(easy_cleanup);
    CURL_FUNCTION(easy_getinfo);
    CURL_FUNCTION(easy_init);
    CURL_FUNCTION(easy_setopt);
    CURL_FUNCTION(easy_strerror);
    CURL_FUNCTION(global_init);
    CURL_FUNCTION(multi_add_handle);
    CURL_FUNCTION(multi_cleanup);
    CURL_FUNCTION(multi_info_read);
    CURL_FUNCTION(multi_init);
    CURL_FUNCTION(multi_perform);
    CURL_FUNCTION(multi_poll);
    CURL_FUNCTION(multi_remove_handle);
    CURL_FUNCTION(multi_timeout);
    CURL_FUNCTION(multi_wakeup);
    CURL_FUNCTION(slist_append);
    CURL_FUNCTION(slist_free_all);
#undef CURL_FUNCTION

private:
    static void* Find(const char* function) {
        static void* const library = dlopen("libcurl.so.4", RTLD_NOW | RTLD_LOCAL);
        if (void* const found = library ? dlsym(library, function) : nullptr)
            return found;
        throw std::runtime_error(std::string("Nothing can be transferred: ") + dlerror());
    }
};
const CurlLibrary& Curl() {
    static const CurlLibrary library;
    return library;
}

constexpr int FirstError = 400;  // of HTTP's statuses
constexpr int MostInTurn = 10;
constexpr std::int64_t LargestBody = std::int64_t(1) << 30;
constexpr int LongestPauseMs = 60'000;  // new work wakes the thread at once
constexpr int FtpPauseMs = 1000;        // a server that says nothing has to be noticed
constexpr auto LongestStandstill = std::chrono::seconds(1);
constexpr long ConnectTimeoutMs = 100'000;

bool IsLoopback(const sockaddr* address) {
    if (address->sa_family == AF_INET)
        return ntohl(reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr) >> 24 == 127;
    return address->sa_family == AF_INET6 && IN6_IS_ADDR_LOOPBACK(&reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr);
}

bool IsThisMachine(const std::string& host) { return host == "localhost" || host == "[::1]" || host.starts_with("127."); }

// --- What the library is told of a transfer ---

void SetWay(CURL* handle, const Transfer& what) {
    // For FTP, libcurl only makes the connection, and FtpTransfer does the rest: libcurl would stop all other transfers
    // while a server takes its time.
    if (what.How == Transfer::Kind::Ftp) {
        Curl().easy_setopt(handle, CURLOPT_CONNECT_ONLY, 1L);
        Curl().easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, ConnectTimeoutMs);
        Curl().easy_setopt(handle, CURLOPT_PROXY, "");
    }
    Curl().easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    Curl().easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Curl().easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    Curl().easy_setopt(handle, CURLOPT_MAXREDIRS, 20L);
    Curl().easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    Curl().easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // ending a transfer doesn't wait until the server's name is looked up
    Curl().easy_setopt(handle, CURLOPT_BUFFERSIZE, 256L * 1024);
    Curl().easy_setopt(handle, CURLOPT_TCP_KEEPALIVE, 1L);  // else a server that disappears before its answer is never noticed
    if (IsThisMachine(what.Peer.Host))
        Curl().easy_setopt(handle, CURLOPT_PROXY, "");
}

void SetTrust(CURL* handle, const Transfer& what) {
    // TrustedCertificate takes the place of the system's file of certificate authorities. These stay trusted through their folder.
    if (!what.TrustedCertificate.empty()) {
        Curl().easy_setopt(handle, CURLOPT_CAINFO, what.TrustedCertificate.c_str());
        Curl().easy_setopt(handle, CURLOPT_CAPATH, "/etc/ssl/certs");
    }
    if (!what.Login.Name.empty()) {
        Curl().easy_setopt(handle, CURLOPT_USERNAME, what.Login.Name.c_str());
        Curl().easy_setopt(handle, CURLOPT_PASSWORD, what.Login.Password.c_str());
        Curl().easy_setopt(handle, CURLOPT_HTTPAUTH, CURLAUTH_ANY);  // only when the server asks for it
    }
}

void SetRequest(CURL* handle, const Transfer& what) {
    if (what.What == Transfer::Method::Head)
        Curl().easy_setopt(handle, CURLOPT_NOBODY, 1L);
    if (what.What == Transfer::Method::Post) {
        Curl().easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(what.Form.size()));
        Curl().easy_setopt(handle, CURLOPT_POSTFIELDS, what.Form.c_str());
        // If the server has closed a connection that is used again, libcurl sends the request once more: the server may
        // get the form twice.
        Curl().easy_setopt(handle, CURLOPT_FRESH_CONNECT, 1L);
    }
    // Compressed replies are unpacked, but aren't asked for: a server that compresses packs for each request takes twenty times
    // as long. And without "Expect", a long form isn't held back for a second, until the server permits it: many never do.
    Curl().easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
    static curl_slist* const headers = Curl().slist_append(Curl().slist_append(nullptr, "Expect:"), "Accept-Encoding:");
    Curl().easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
}

// Collects the sockets of connections to this machine, for PeerClock.
void KnowSockets(CURL* handle, std::set<int>& local) {
    Curl().easy_setopt(handle, CURLOPT_OPENSOCKETDATA, &local);
    Curl().easy_setopt(
        handle, CURLOPT_OPENSOCKETFUNCTION, +[](void* sockets, curlsocktype, curl_sockaddr* address) -> curl_socket_t {
            const int socket = ::socket(address->family, address->socktype | SOCK_CLOEXEC, address->protocol);
            if (socket >= 0 && IsLoopback(&address->addr))
                static_cast<std::set<int>*>(sockets)->insert(socket);
            return socket;
        });
    Curl().easy_setopt(handle, CURLOPT_CLOSESOCKETDATA, &local);
    Curl().easy_setopt(
        handle, CURLOPT_CLOSESOCKETFUNCTION, +[](void* sockets, curl_socket_t socket) -> int {
            static_cast<std::set<int>*>(sockets)->erase(socket);
            return ::close(socket);
        });
}

}  // namespace

// The transfer thread's own data of a transfer that is under way.
struct Transfers::Running {
    std::shared_ptr<Transfer> What;
    CURL* Handle;
    curl_slist* Detour = nullptr;
    std::unique_ptr<FtpTransfer> Ftp;  // once it is connected
    std::string Body;
    bool IsTooLarge = false;

    explicit Running(std::shared_ptr<Transfer> transfer) : What(std::move(transfer)), Handle(Curl().easy_init()) {}
    ~Running() {
        Curl().easy_cleanup(Handle);
        Curl().slist_free_all(Detour);
    }

    int Status() const {
        long status = 0;
        Curl().easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    // In bytes as they are sent: if these are compressed, Body gets more. -1: the server hasn't said it.
    std::int64_t Length() const {
        curl_off_t length = -1;
        Curl().easy_getinfo(Handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        return length;
    }

    static std::size_t Receive(char* data, std::size_t one, std::size_t count, void* self) {
        try {
            return static_cast<Running*>(self)->Receive({data, one * count});
        } catch (const std::bad_alloc&) {
            static_cast<Running*>(self)->IsTooLarge = true;
            return CURL_WRITEFUNC_ERROR;
        }
    }

    std::size_t Receive(std::string_view bytes) {
        const std::int64_t length = Length(), size = std::ssize(Body) + std::ssize(bytes);
        IsTooLarge = length > LargestBody || size > std::max(length, Transfer::LargestUnannouncedBody);
        if (IsTooLarge)
            return CURL_WRITEFUNC_ERROR;
        if (Body.empty() && length > 0)
            Body.reserve(length);  // takes address space only: memory is used as bytes arrive
        Body += bytes;
        return bytes.size();
    }

    // Not a part of Receive: some versions of libcurl count bytes only after it.
    void UpdateProgress() const {
        if (Body.empty() || Status() >= FirstError)
            return;  // an error page is no progress
        curl_off_t received = 0;
        Curl().easy_getinfo(Handle, CURLINFO_SIZE_DOWNLOAD_T, &received);
        const auto length = static_cast<double>(Length()), sent = static_cast<double>(received);
        const float progress = length > 0 ? std::min(1.0f, static_cast<float>(sent / length)) : Transfer::ProgressWithoutLength(sent);
        What->Progress = std::max(What->Progress.load(), progress);
    }

    void Finish(CURLcode result) {
        WebReply& reply = What->Reply;
        if (result == CURLE_OK) {
            const char* contentType = nullptr;
            Curl().easy_getinfo(Handle, CURLINFO_CONTENT_TYPE, &contentType);
            reply.Status = Status();
            reply.ContentType = contentType ? contentType : "";
            reply.Body = std::make_shared<const std::string>(std::move(Body));
            if (reply.Status >= FirstError)
                reply.Error = HttpText::StatusText(reply.Status);
            else
                What->Progress = 1;
        } else {
            reply.Error = IsTooLarge ? "The reply is too large" : Curl().easy_strerror(result);
        }
        What->HasEnded = true;
    }
};

Transfers& Transfers::Instance() {
    // Never destroyed: statics may hold requests, and let go of them after it has ended.
    static Transfers& instance = *new Transfers;
    static const struct AtExit {
        ~AtExit() { instance.End(); }
    } atExit;
    return instance;
}

Transfers::Transfers() {
    Curl().global_init(CURL_GLOBAL_DEFAULT);
    m_Multi = Curl().multi_init();
    m_Thread = std::thread([this] { Run(); });
}

void Transfers::End() {
    {
        std::lock_guard lock(m_Mutex);
        m_IsEnding = true;
    }
    Curl().multi_wakeup(m_Multi);
    m_Thread.join();
    for (const auto& running : m_Running)
        Curl().multi_remove_handle(m_Multi, running->Handle);
    m_Running.clear();
}

void Transfers::Begin(std::shared_ptr<Transfer> transfer) {
    PeerClock::Greet(transfer->Peer.Host, transfer->Peer.Port);
    std::erase_if(m_Open, [](const auto& open) { return open.expired(); });
    m_Open.push_back(transfer);
    m_IsIdle = false;
    {
        std::lock_guard lock(m_Mutex);
        m_New.push_back(std::move(transfer));
    }
    Curl().multi_wakeup(m_Multi);
}

void Transfers::Stop(std::shared_ptr<Transfer> transfer) {
    std::erase_if(m_Open, [&](const auto& open) { return open.lock() == transfer; });
    m_IsIdle = false;
    {
        std::lock_guard lock(m_Mutex);
        m_Stopped.push_back(std::move(transfer));
    }
    Curl().multi_wakeup(m_Multi);
}

std::vector<std::shared_ptr<Transfer>> Transfers::Open() const {
    std::vector<std::shared_ptr<Transfer>> transfers;
    for (const auto& open : m_Open)
        if (auto transfer = open.lock())
            transfers.push_back(std::move(transfer));
    return transfers;
}

std::vector<PeerClock::Peer> Transfers::Peers() {
    std::vector<PeerClock::Peer> peers;
    for (const auto& transfer : Open()) {
        if (!transfer->Peer.Host.empty())
            peers.push_back(transfer->Peer);
    }
    return peers;
}

bool Transfers::Settle() {
    if (m_IsIdle)
        return true;
    std::unique_lock lock(m_Mutex);
    m_IsSettling = true;
    Curl().multi_wakeup(m_Multi);
    m_Settled.wait(lock, [this] { return !m_IsSettling; });
    for (const auto& transfer : Open()) {
        transfer->IsBeginSeen = transfer->HasBegun;
        transfer->ProgressSeen = transfer->Progress;
        transfer->IsEndSeen = transfer->HasEnded;
        transfer->TimesAsked = 0;
    }
    std::erase_if(m_Open, [](const auto& open) {
        const auto transfer = open.lock();
        return !transfer || transfer->IsEndSeen;
    });
    m_IsIdle = m_Open.empty();
    return m_HasNothingHappened;
}

void Transfers::Run() {
    // A server that hangs up while we write is an error of that transfer, not the end of the program.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    for (;;) {
        std::vector<std::shared_ptr<Transfer>> started, stopped;
        bool isSettling;
        {
            std::lock_guard lock(m_Mutex);
            if (m_IsEnding)
                return;
            started.swap(m_New);
            stopped.swap(m_Stopped);
            isSettling = m_IsSettling;
        }
        for (auto& transfer : started)
            transfer->TakesTurns ? m_Waiting.push_back(std::move(transfer)) : Start(std::move(transfer));
        for (const auto& transfer : stopped)
            Drop(*transfer);

        int running = 0;
        Curl().multi_perform(m_Multi, &running);
        for (const auto& transfer : m_Running)
            transfer->UpdateProgress();
        FinishDone();
        ContinueFtp();
        StartWaiting();
        for (const int socket : m_Sockets)
            PeerClock::Acknowledge(socket);

        if (isSettling && HasNothingToDo()) {
            std::lock_guard lock(m_Mutex);
            m_IsSettling = isSettling = false;
            m_HasNothingHappened = HasNothingHappened();
            m_Settled.notify_one();
        }
        if (isSettling)
            GiveUpOnDeafPeers();
        else
            m_StillSince = std::chrono::steady_clock::now();
        Poll(isSettling ? 1 : LongestPauseMs);
    }
}

void Transfers::StartWaiting() {
    const auto takesTurns = [](const auto& running) { return running->What->TakesTurns; };
    while (!m_Waiting.empty() && std::ranges::count_if(m_Running, takesTurns) < MostInTurn) {
        Start(std::move(m_Waiting.front()));
        m_Waiting.pop_front();
    }
}

void Transfers::Start(std::shared_ptr<Transfer> transfer) {
    transfer->HasBegun = true;
    if (transfer->How == Transfer::Kind::File) {
        ReadFile(*transfer);
        return;
    }
    auto running = std::make_unique<Running>(std::move(transfer));
    const Transfer& what = *running->What;
    CURL* const handle = running->Handle;
    Curl().easy_setopt(handle, CURLOPT_URL, what.Address.c_str());
    if (!what.Detour.empty())
        Curl().easy_setopt(handle, CURLOPT_CONNECT_TO, running->Detour = Curl().slist_append(nullptr, what.Detour.c_str()));
    SetWay(handle, what);
    SetTrust(handle, what);
    SetRequest(handle, what);
    KnowSockets(handle, m_Sockets);
    Curl().easy_setopt(handle, CURLOPT_PRIVATE, running.get());
    Curl().easy_setopt(handle, CURLOPT_WRITEDATA, running.get());
    Curl().easy_setopt(
        handle, CURLOPT_WRITEFUNCTION, static_cast<std::size_t (*)(char*, std::size_t, std::size_t, void*)>(Running::Receive));
    Curl().multi_add_handle(m_Multi, handle);
    m_Running.push_back(std::move(running));
}

void Transfers::ReadFile(Transfer& transfer) {
    WebReply& reply = transfer.Reply;
    if (reply.Error.empty()) {
        try {
            reply.Body = std::make_shared<const std::string>(Files::ReadBytes(transfer.File));
            reply.Status = 200;
            transfer.Progress = 1;
        } catch (const FileNotFound&) {
            reply.Status = 404;
            reply.Error = HttpText::StatusText(reply.Status);
        } catch (const std::exception& error) {
            reply.Error = error.what();
        }
    }
    transfer.HasEnded = true;
}

void Transfers::FinishDone() {
    int left = 0;
    while (const CURLMsg* message = Curl().multi_info_read(m_Multi, &left)) {
        Running* running = nullptr;
        Curl().easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &running);
        if (running->What->How == Transfer::Kind::Ftp && message->data.result == CURLE_OK) {
            curl_socket_t socket = CURL_SOCKET_BAD;
            Curl().easy_getinfo(running->Handle, CURLINFO_ACTIVESOCKET, &socket);
            const int own = fcntl(socket, F_DUPFD_CLOEXEC, 0);
            if (m_Sockets.contains(socket))
                m_Sockets.insert(own);
            Curl().multi_remove_handle(m_Multi, running->Handle);
            running->Ftp = std::make_unique<FtpTransfer>(*running->What, own, m_Sockets);
            continue;
        }
        running->Finish(message->data.result);
        Drop(*running->What);
    }
}

void Transfers::ContinueFtp() {
    std::erase_if(m_Running, [](const auto& running) { return running->Ftp && !running->Ftp->GoOn(); });
}

// Waits until a socket is ready, the time is over, or the main thread has new work. Returns how many sockets are ready.
int Transfers::Poll(int timeoutMs) {
    std::vector<pollfd> sockets;
    for (const auto& running : m_Running)
        if (running->Ftp)
            running->Ftp->AddSockets(sockets);
    std::vector<curl_waitfd> entries;
    for (const pollfd& socket : sockets) {
        const int events = (socket.events & POLLIN ? CURL_WAIT_POLLIN : 0) | (socket.events & POLLOUT ? CURL_WAIT_POLLOUT : 0);
        entries.push_back({socket.fd, static_cast<short>(events), 0});
    }
    int ready = 0;
    Curl().multi_poll(m_Multi, entries.data(), static_cast<unsigned>(entries.size()),
                      entries.empty() ? timeoutMs : std::min(timeoutMs, FtpPauseMs), &ready);
    return ready;
}

void Transfers::Drop(const Transfer& transfer) {
    std::erase_if(m_Waiting, [&](const auto& waiting) { return waiting.get() == &transfer; });
    const auto running =
        std::find_if(m_Running.begin(), m_Running.end(), [&](const auto& entry) { return entry->What.get() == &transfer; });
    if (running == m_Running.end())
        return;
    Curl().multi_remove_handle(m_Multi, (*running)->Handle);
    m_Running.erase(running);
}

// Whether there is nothing to send, nothing to read, and no connection that is still being made. Also true while a transfer with
// another machine is under way: frames don't wait for those.
bool Transfers::HasNothingToDo() {
    if (std::any_of(m_Running.begin(), m_Running.end(), [](const auto& running) { return !IsThisMachine(running->What->Peer.Host); }))
        return true;
    long timeoutMs = -1;
    Curl().multi_timeout(m_Multi, &timeoutMs);
    return timeoutMs != 0 && Poll(0) == 0 && std::all_of(m_Sockets.begin(), m_Sockets.end(), PeerClock::IsSent);
}

// Stops waiting for peers on this machine that don't read what we send: they would hold up the frames for ever.
void Transfers::GiveUpOnDeafPeers() {
    std::uint64_t moved = 0;
    for (const int socket : m_Sockets)
        moved += PeerClock::BytesMoved(socket);
    const auto now = std::chrono::steady_clock::now();
    if (std::exchange(m_MovedInAll, moved) != moved)
        m_StillSince = now;
    else if (now - m_StillSince > LongestStandstill)
        std::erase_if(m_Sockets, [](int socket) { return !PeerClock::IsSent(socket); });
}

bool Transfers::HasNothingHappened() {
    std::map<int, std::uint64_t> moved;
    for (const int socket : m_Sockets)
        moved[socket] = PeerClock::BytesMoved(socket);
    const bool isSame = moved == m_BytesMoved;
    m_BytesMoved = std::move(moved);
    return isSame && std::all_of(m_Sockets.begin(), m_Sockets.end(), PeerClock::IsDelivered);
}
