#pragma once

#include "engine/frame/Routine.h"

#include <cstdint>
#include <memory>

class TcpClient;

// Connects a client, in up to five attempts with growing pauses. Gives up when the client is destroyed. To be used only once.
class TcpClientConnector : public std::enable_shared_from_this<TcpClientConnector> {
public:
    explicit TcpClientConnector(std::weak_ptr<TcpClient> client) : _client(std::move(client)) {}

    Routine Connect();
    bool Connected() const { return m_Connected; }  // once the routine has ended

private:
    // Milliseconds for each attempt.
    static constexpr std::uint64_t SEARCH_TIMEOUT = 5000;   // for the server's address
    static constexpr std::uint64_t CONNECT_TIMEOUT = 2000;
    static constexpr std::uint64_t _retryDelays[] = {0, 1, 2, 4, 8};  // seconds before each

    const std::weak_ptr<TcpClient> _client;
    bool m_Connected = false;
};
