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
// compressed when it is long. It can be connected again. What had come before the loss is still handed out then.
//
// A thread takes in what arrives; everything here is for the main thread.
class TcpClient {
public:
    TcpClient(std::string host, int port, bool zip);
    ~TcpClient();
    TcpClient(const TcpClient&) = delete;
    TcpClient& operator=(const TcpClient&) = delete;

    // For this connection and each later one, which all begin with it. So this ends one that still stands. Without any, frames go
    // in the clear.
    void SetKey(std::string_view key);

    // First the server has to be found, which serves for any number of tries. None when it can't even begin.
    std::shared_ptr<HostSearch> FindServer() const;
    std::shared_ptr<Operation> ConnectAsync(const std::shared_ptr<HostSearch>& server);
    bool Connect();  // waits for the network: not for frames that a player sees
    bool Connected() const;
    void Close();

    // False when the payload is too long for a frame, whatever the connection: it is logged and dropped. One that finds no
    // connection is lost without a word.
    bool Send(std::string_view payload);
    bool IsDelivering() const;                   // some of it since the last call, and there is more
    std::optional<std::string> DequeuePacket();  // the oldest that has come
    std::size_t PacketsWaiting();

protected:
    // As it came, but deciphered. It waits so: a server can say a lot in few bytes.
    struct Frame {
        std::uint32_t Word;
        std::string Body;

        std::string Unpack() const;
    };
    std::string BuildFrame(std::string_view payload);

    std::unique_ptr<Crypt> _crypt;

private:
    static constexpr std::size_t PH_LEN = 4;
    static constexpr std::size_t PACKET_ZIP_MIN = 128;  // longer ones are compressed
    static constexpr std::uint32_t PACKET_ZIP = 0x40000000;
    static constexpr std::uint32_t PACKET_MASK = 0xFFFF;
    static constexpr std::size_t MostWaiting = 32 << 20;  // bytes. Nobody has so much to say while a phone loads

    void ReceiveLoop(TcpSocket& socket);
    bool Enqueue(Frame frame);  // false when too much waits already

    const std::string _host;
    const int _port;
    const bool _zip;
    std::string m_Key;
    std::mutex _queueLock;
    std::deque<Frame> _recvQueue;
    std::size_t m_Waiting = 0;  // bytes in it
    std::shared_ptr<TcpSocket> _socket;
};
