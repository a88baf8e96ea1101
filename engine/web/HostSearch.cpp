/*
 * Resolves a host and port to socket addresses. An address written in numbers is settled inside
 * the constructor; a name goes to a detached thread. Both sides share one Work object, which the
 * last holder frees with its address list. Result and Found may be read only after IsDone.
 */
#include "engine/web/HostSearch.h"

#include "engine/web/PeerClock.h"

#include <algorithm>
#include <atomic>
#include <netdb.h>
#include <sys/socket.h>
#include <system_error>
#include <thread>
#include <utility>

struct HostSearch::Work {
    explicit Work(std::string host) : Host(std::move(host)) {}
    ~Work() {
        if (Found)
            ::freeaddrinfo(Found);
    }

    void Run(int port, int flags) {
        addrinfo hints{};
        hints.ai_socktype = SOCK_STREAM;
        hints.ai_flags = flags | AI_NUMERICSERV;
        Result = ::getaddrinfo(Host.c_str(), std::to_string(port).c_str(), &hints, &Found);
    }
    // Comes after Run has written Result and Found, so whoever sees IsDone also sees them.
    void End() {
        IsDone = true;
        IsDone.notify_all();
    }

    const std::string Host;
    int Result = 0;
    addrinfo* Found = nullptr;
    std::atomic<bool> IsDone = false;
};

HostSearch::HostSearch(std::string host, int port) : m_Work(std::make_shared<Work>(std::move(host))), m_Port(port) {
    m_Work->Run(port, PeerClock::IsThisMachine(Host()) ? 0 : AI_NUMERICHOST);
    if (m_Work->Result == 0) {
        m_Work->End();
        return;
    }
    try {
        std::thread([work = m_Work, port] {
            work->Run(port, 0);
            work->End();
        }).detach();
    } catch (const std::system_error&) {  // the system has no thread left
        // Result keeps the error of the first attempt, so Failure isn't empty and nobody waits for
        // ever.
        m_Work->End();
    }
}

const std::string& HostSearch::Host() const { return m_Work->Host; }
bool HostSearch::IsDone() const { return m_Work->IsDone; }
void HostSearch::WaitForEnd() const { m_Work->IsDone.wait(false); }
std::string HostSearch::Failure() const { return m_Work->Result == 0 ? "" : ::gai_strerror(m_Work->Result); }

std::vector<const addrinfo*> HostSearch::NextAddresses() {
    std::vector<const addrinfo*> addresses;
    for (const addrinfo* address = m_Work->Found; address; address = address->ai_next)
        addresses.push_back(address);
    // With A, B, C, successive calls give ABC, BCA, CAB; the check avoids a modulo by zero.
    if (!addresses.empty())
        std::ranges::rotate(addresses, addresses.begin() + static_cast<std::ptrdiff_t>(m_First++ % addresses.size()));
    return addresses;
}
