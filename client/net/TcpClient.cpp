/*
 * Turns packets into frames on a socket and back. Send has BuildFrame compress the payload and put
 * the word in front, then encrypts the whole frame. ReceiveLoop undoes the encryption on the
 * socket's thread and queues the frame; DequeuePacket decompresses it later for the caller. The
 * two threads share _recvQueue and m_Waiting, which change only under _queueLock.
 */
#include "client/net/TcpClient.h"

#include "engine/base/Format.h"
#include "engine/codec/Zlib.h"
#include "engine/log/Log.h"
#include "engine/web/HostSearch.h"
#include "engine/web/TcpSocket.h"

#include <array>
#include <exception>

namespace {

// The pause after each received frame. The servers rely on it that no client takes more than 200 frames a second.
constexpr std::chrono::milliseconds Breath(5);

}  // namespace

TcpClient::TcpClient(std::string host, int port, bool zip) : _host(std::move(host)), _port(port), _zip(zip) {}

TcpClient::~TcpClient() { Close(); }

void TcpClient::SetKey(std::string_view key) {
    Close();
    m_Key = key;
}

std::shared_ptr<HostSearch> TcpClient::FindServer() const { return std::make_shared<HostSearch>(_host, _port); }

std::shared_ptr<Operation> TcpClient::ConnectAsync(const std::shared_ptr<HostSearch>& server) {
    // Closes first, since the old connection's loop uses _crypt, which is replaced below. The new
    // cipher must be in place before the socket is made, because the new loop decrypts with it.
    Close();
    if (!m_Key.empty()) {
        _crypt = std::make_unique<Crypt>();
        _crypt->SetKey(m_Key);
    }
    try {
        return _socket = std::make_shared<TcpSocket>(server, [this](TcpSocket& socket) { ReceiveLoop(socket); });
    } catch (const std::exception& error) {
        Log::Info(error.what());
        return nullptr;
    }
}

bool TcpClient::Connect() {
    const std::shared_ptr<HostSearch> server = FindServer();
    server->WaitForEnd();
    if (ConnectAsync(server))
        _socket->WaitForConnection();
    return Connected();
}

bool TcpClient::Connected() const { return _socket && _socket->IsConnected(); }

void TcpClient::Close() {
    // Closes the socket explicitly: a routine that waits for the connection may still hold it, but its thread uses this client.
    if (_socket)
        _socket->Close();
    _socket = nullptr;
}

bool TcpClient::Send(std::string_view payload) {
    std::string frame = BuildFrame(payload);
    // Only encrypts what is sent: else the server's cipher would have another state, and couldn't read the next frame.
    if (Connected() && !frame.empty()) {
        if (_crypt)
            _crypt->Encrypt(frame);
        _socket->Send(frame);
    }
    // A frame has at least its four bytes of word, even for an empty payload, so an empty one can
    // only mean that BuildFrame refused it.
    return !frame.empty();
}

std::string TcpClient::BuildFrame(std::string_view payload) {
    std::uint32_t word = 0;
    std::string packed;
    if (_zip && payload.size() > PACKET_ZIP_MIN) {
        // The view now points into packed, which therefore has to live until the frame is built.
        payload = packed = Zlib::Compress(payload);
        word = PACKET_ZIP;
    }
    // Checks the length after compression, so a payload above 65535 bytes can still be sent if it
    // shrinks enough.
    if (payload.size() > PACKET_MASK) {
        Log::Info(Format("A message of {0} bytes is too long to be sent.", payload.size()));
        return {};
    }
    // The length fills the low 16 bits and leaves the flag alone: 300 compressed bytes give
    // 0x4000012C, sent as 2C 01 00 40.
    word |= static_cast<std::uint32_t>(payload.size());
    std::string frame;
    frame.reserve(PH_LEN + payload.size());
    for (std::size_t i = 0; i < PH_LEN; ++i)
        frame += static_cast<char>(word >> 8 * i);
    return frame += payload;
}

bool TcpClient::IsDelivering() const { return _socket && _socket->IsDelivering(); }

std::optional<std::string> TcpClient::DequeuePacket() {
    // Tries no more packets than waited at the start, so damaged ones that keep arriving can't
    // hold the caller here.
    for (std::size_t left = PacketsWaiting(); left; --left) {
        std::unique_lock lock(_queueLock);
        const Frame frame = std::move(_recvQueue.front());
        _recvQueue.pop_front();
        m_Waiting -= frame.Body.size();
        // Unpacks without the lock, so that a long decompression doesn't hold up the receiving
        // thread.
        lock.unlock();
        try {
            return frame.Unpack();
        } catch (const std::exception& error) {
            Log::Info(error.what());  // skips a damaged packet: the next one is complete in itself
        }
    }
    return {};
}

std::size_t TcpClient::PacketsWaiting() {
    std::lock_guard lock(_queueLock);
    return _recvQueue.size();
}

std::string TcpClient::Frame::Unpack() const { return Word & PACKET_ZIP ? Zlib::Decompress(Body) : Body; }

bool TcpClient::Enqueue(Frame frame) {
    std::lock_guard lock(_queueLock);
    // Adds the size before the move empties the frame. The frame is queued even when it exceeds
    // the limit; the result only tells the loop to stop.
    m_Waiting += frame.Body.size();
    _recvQueue.push_back(std::move(frame));
    return m_Waiting <= MostWaiting;
}

void TcpClient::ReceiveLoop(TcpSocket& socket) {
    for (;; socket.Pause(Breath)) {
        std::array<char, PH_LEN> head;
        if (!socket.Read(head))
            break;
        // Decrypts the head before the body, in the order of arrival, because the cipher's state
        // moves on with the bytes and the length is needed to read the body.
        if (_crypt)
            _crypt->Decrpty(head);
        std::uint32_t word = 0;
        for (std::size_t i = 0; i < PH_LEN; ++i)
            word |= static_cast<std::uint32_t>(static_cast<unsigned char>(head[i])) << 8 * i;

        // The mask limits a body to 65535 bytes, whatever the server sends. The flag stays in word
        // for Unpack.
        std::string body(word & PACKET_MASK, '\0');
        if (!socket.Read(body))
            break;
        if (_crypt)
            _crypt->Decrpty(body);
        if (!Enqueue({word, std::move(body)})) {
            TcpSocket::Tell("The server says more than can be taken in.");
            break;
        }
    }
    if (!socket.IsClosed())
        TcpSocket::Tell(socket.HasFailed() ? "SelectError Close Socket" : "Close Socket");
}
