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

// A TCP connection with a thread of its own. The thread connects, which ends the operation; then it runs the reader. While the
// reader waits, the thread also sends what the system couldn't take at once when the main thread called Send. Of the functions
// for the main thread, only WaitForConnection waits for the network.
class TcpSocket final : public Operation, private PeerClock::Partner {
public:
    // Runs on the socket's thread once the socket is connected. When the reader returns, the connection ends.
    using Reader = std::function<void(TcpSocket&)>;

    // `server` must be done. Throws a std::system_error when the system has no thread or file descriptor left.
    TcpSocket(std::shared_ptr<HostSearch> server, Reader reader);
    ~TcpSocket() override { Close(); }

    // --- For the main thread ---

    // Whether the attempt to connect is over. A failure is logged, unless Close was called meanwhile.
    bool IsDone() const override { return m_Stage != Stage::Connecting; }
    float Progress() const override { return IsDone() ? 1.0f : 0.0f; }
    bool IsConnected() const { return m_Stage == Stage::Connected; }
    void WaitForConnection();

    // Sends the bytes after those of earlier calls, as fast as the other side takes them. Does nothing without a connection.
    void Send(std::string_view bytes);
    // Whether sent bytes are still on their way, and some have reached the other side since the last call.
    bool IsDelivering();
    // The socket's thread has ended when this returns. Bytes that the system hasn't taken yet are lost.
    void Close();

    // --- For the reader ---

    // Waits until enough bytes have come to fill the span. False when the connection ended before.
    bool Read(std::span<char> bytes);
    // Waits, and meanwhile sends what the main thread gives. Returns at once when frames have a fixed length: in
    // reality, they may be shorter than the pause.
    void Pause(std::chrono::milliseconds time);
    bool IsClosed() const { return m_IsClosed; }    // by this side
    bool HasFailed() const { return m_HasFailed; }  // ended by an error, and not closed by the other side
    // Writes a line into the log, in the next frame.
    static void Tell(std::string text);

private:
    enum class Stage { Connecting, Connected, Over };

    // Owns a file descriptor, and closes it.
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
    const Handle m_Wake;                     // an event by which the main thread wakes the socket's thread
    const bool m_HasFixedFrames;

    std::atomic<Stage> m_Stage = Stage::Connecting;
    std::atomic<bool> m_IsClosed = false;
    bool m_HasFailed = false;                // only for the socket's thread
    std::atomic<bool> m_IsSettling = false;  // the main thread waits until there is nothing to do
    std::atomic<bool> m_IsIdle = false;      // the thread waits for bytes, and has none to send
    std::atomic<bool> m_HasNews = false;     // since the latest Settle, bytes were sent or received, or the stage has changed

    std::mutex m_Mutex;                      // guards this group, and every change of the stage
    std::condition_variable m_Changed;
    Handle m_Socket;
    std::string m_Output;                    // what the system hasn't taken yet
    std::uint64_t m_Delivered = 0;           // bytes, when IsDelivering was asked last

    std::thread m_Thread;                    // last: it uses all of the above
};
