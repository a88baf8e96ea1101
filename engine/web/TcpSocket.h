#pragma once

#include "engine/frame/Operation.h"
#include "engine/web/PeerClock.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

class HostSearch;
struct addrinfo;

// A TCP connection with a thread of its own. It connects, which can be waited for as an operation; then it runs the reader,
// and sends what the main thread gives it. Nothing that the main thread calls waits for the
// network, but for WaitForConnection.
class TcpSocket final : public Operation, private PeerClock::Partner {
public:
    // Runs on the socket's thread once it is connected. When it returns, the connection ends.
    using Reader = std::function<void(TcpSocket&)>;

    // `server` must be done. Throws a std::system_error when the system has no thread or file number left.
    TcpSocket(std::shared_ptr<HostSearch> server, Reader reader);
    ~TcpSocket() override { Close(); }

    // --- For the main thread ---

    // Connected, or failed with a line in the log.
    bool IsDone() const override { return m_Stage != Stage::Connecting; }
    float Progress() const override { return IsDone() ? 1.0f : 0.0f; }
    bool IsConnected() const { return m_Stage == Stage::Connected; }
    void WaitForConnection();

    // In the order of the calls, as fast as the other side takes it. Without a connection nothing happens.
    void Send(std::string_view bytes);
    // There are bytes on their way, and since the last call some have arrived.
    bool IsDelivering();
    // Its thread has ended when this returns. Bytes that the system hasn't taken yet are lost.
    void Close();

    // --- For the reader ---

    // Waits until all of these bytes have come. False when the connection ended before.
    bool Read(std::span<char> bytes);
    // Sends meanwhile. With frames of a fixed length, which last no time, there are no pauses either.
    void Pause(std::chrono::milliseconds time);
    bool IsClosed() const { return m_IsClosed; }    // by this side
    bool HasFailed() const { return m_HasFailed; }  // ended by an error, and not closed by the other side
    // A line in the log of the next frame.
    static void Tell(std::string text);

private:
    enum class Stage { Connecting, Connected, Over };

    // Owns a file number, and closes it.
    struct Handle {
        explicit Handle(int number = -1) : Number(number) {}
        Handle(Handle&& other) noexcept : Number(std::exchange(other.Number, -1)) {}
        Handle& operator=(Handle&& other) noexcept {
            std::swap(Number, other.Number);
            return *this;
        }
        ~Handle();
        explicit operator bool() const { return Number >= 0; }

        int Number;
    };

    bool Settle() override;
    bool IsQuiet() const;
    std::vector<PeerClock::Peer> Peers() override;

    void Run();
    Handle Connect(std::string& failure);
    bool WaitForBytes();
    bool Write();
    void Wake();
    int Poll(int file, short events, int timeoutMs);

    const std::shared_ptr<HostSearch> m_Server;
    const std::vector<const addrinfo*> m_Addresses;
    const bool m_IsOnThisMachine;
    const Reader m_Reader;
    const Handle m_Wake;                     // by which the main thread wakes this one
    const bool m_HasFixedFrames;

    std::atomic<Stage> m_Stage = Stage::Connecting;
    std::atomic<bool> m_IsClosed = false;
    bool m_HasFailed = false;                // the reader's
    std::atomic<bool> m_IsSettling = false;  // the main thread waits until there is nothing to do
    std::atomic<bool> m_IsIdle = false;      // waits for bytes, and has none to send
    std::atomic<bool> m_HasNews = false;     // something was sent or received since the latest Settle

    std::mutex m_Mutex;                      // guards this group, and every change of the stage
    std::condition_variable m_Changed;
    Handle m_Socket;
    std::string m_Output;                    // what the system hasn't taken yet
    std::uint64_t m_Delivered = 0;           // bytes, when IsDelivering was asked last

    std::thread m_Thread;                    // last: it uses all of the above
};
