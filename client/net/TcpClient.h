#pragma once

#include "client/net/Crypt.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

class HostSearch;
class Operation;
class TcpSocket;

// One connection to a login or game server, and the frames on it: a word with the length, then a packet, which is
// compressed when it is long. A client can be connected again. Packets that arrived before are still handed out then.
//
// A thread of its own receives the frames. All public functions are for the main thread.
class TcpClient {
public:
    TcpClient(std::string host, int port, bool zip);
    ~TcpClient();
    TcpClient(const TcpClient&) = delete;
    TcpClient& operator=(const TcpClient&) = delete;

    // Closes the connection, and sets the key for the next ones: the cipher begins anew on each. Without a key, frames aren't encrypted.
    void SetKey(std::string_view key);

    // To connect, call FindServer, wait until its search is done, and pass the search to ConnectAsync. One search can be used for any
    // number of attempts. ConnectAsync returns null when it can't even begin.
    std::shared_ptr<HostSearch> FindServer() const;
    std::shared_ptr<Operation> ConnectAsync(const std::shared_ptr<HostSearch>& server);
    bool Connect();  // blocks until the attempt has ended: not while the player sees the game
    bool Connected() const;
    void Close();

    // Returns false when the payload is too long for a frame: it is logged and dropped. Without a connection, the payload is dropped
    // silently, and the result is true.
    bool Send(std::string_view payload);
    bool IsDelivering() const;  // whether sent bytes have arrived since the last call, and more are on their way
    std::optional<std::string> DequeuePacket();  // the oldest received packet; nothing when none waits
    std::size_t PacketsWaiting();

protected:
    // A received frame, decrypted but still compressed. It waits in this form, since a hostile server can pack a lot of data into few
    // bytes.
    struct Frame {
        std::uint32_t Word;
        std::string Body;

        std::string Unpack() const;
    };
    std::string BuildFrame(std::string_view payload);

    std::unique_ptr<Crypt> _crypt;

private:
    static constexpr std::size_t PH_LEN = 4;
    static constexpr std::size_t PACKET_ZIP_MIN = 128;  // bytes; longer packets are compressed
    static constexpr std::uint32_t PACKET_ZIP = 0x40000000;
    static constexpr std::uint32_t PACKET_MASK = 0xFFFF;
    static constexpr std::size_t MostWaiting = 32 << 20;  // bytes; a server that sends more before the client handles it is cut off

    void ReceiveLoop(TcpSocket& socket);
    bool Enqueue(Frame frame);  // false when more than MostWaiting bytes wait now

    const std::string _host;
    const int _port;
    const bool _zip;
    std::string m_Key;
    std::mutex _queueLock;
    std::deque<Frame> _recvQueue;
    std::size_t m_Waiting = 0;  // bytes in _recvQueue
    std::shared_ptr<TcpSocket> _socket;
};
