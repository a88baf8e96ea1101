#pragma once

#include "engine/web/PeerClock.h"
#include "engine/web/WebLogin.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

struct WebReply {
    int Status = 0;
    std::string Error;
    std::string ContentType;
    std::shared_ptr<const std::string> Body = std::make_shared<std::string>();
};

// One request and what became of it. The main thread fills the first group before it hands the transfer over.
struct Transfer {
    enum class Method { Get, Head, Post, Put };
    enum class Kind { Http, Ftp, File };
    enum class Tls { Never, BeforeLogin, FromTheStart };

    // In bytes, for replies that don't say how long they are: one may never end.
    static constexpr std::int64_t LargestUnannouncedBody = std::int64_t(128) << 20;
    // Grows ever slower, so that a slow transfer can still be told from one that has stopped.
    static float ProgressWithoutLength(double received) { return static_cast<float>(received / (received + (1 << 20))); }

    Method What = Method::Get;
    Kind How = Kind::Http;
    std::string Address;
    std::string File;                            // on this machine, or on the FTP server
    std::string Form;
    std::shared_ptr<const std::string> Payload;  // of an upload
    Tls Cover = Tls::Never;                      // of FTP
    WebLogin Login;
    std::string TrustedCertificate;
    PeerClock::Peer Peer;
    std::string Detour;                          // "HOST:PORT" of the address, ":", and that of the peer. Empty: they are the same
    bool TakesTurns = false;                     // waits while too many others with TakesTurns are under way

    // Only written by the transfer thread, from Transfers::Begin on. The reply is complete, and never changes again, once HasEnded
    // is set.
    std::atomic<bool> HasBegun = false;
    std::atomic<float> Progress = 0;
    std::atomic<bool> HasEnded = false;
    WebReply Reply;

    // What frames of a fixed length see: the state when the peers were last told the time. Main thread.
    bool IsBeginSeen = false;
    float ProgressSeen = 0;
    bool IsEndSeen = false;
    int TimesAsked = 0;       // calls of IsDone since then
};

// The one thread on which all transfers run. What is public is for the main thread.
class Transfers : public PeerClock::Partner {
public:
    static Transfers& Instance();

    void Begin(std::shared_ptr<Transfer> transfer);
    void Stop(std::shared_ptr<Transfer> transfer);

    std::vector<PeerClock::Peer> Peers() override;
    bool Settle() override;

private:
    struct Running;

    Transfers();
    void End();

    void Run();
    void Start(std::shared_ptr<Transfer> transfer);
    void StartWaiting();
    void Drop(const Transfer& transfer);
    void FinishDone();
    void ContinueFtp();
    int Poll(int timeoutMs);
    bool HasNothingToDo();
    void GiveUpOnDeafPeers();
    bool HasNothingHappened();
    static void ReadFile(Transfer& transfer);

    std::vector<std::shared_ptr<Transfer>> Open() const;

    // Transfers whose end the main thread has not seen yet, for frames of a fixed length. Weak, as a reply should be
    // freed as soon as nobody waits for it. Until it is complete, the transfer thread holds it, too.
    std::vector<std::weak_ptr<Transfer>> m_Open;
    bool m_IsIdle = true;                           // no transfer is open, and none was stopped since Settle

    std::mutex m_Mutex;                             // guards this group
    std::condition_variable m_Settled;
    std::vector<std::shared_ptr<Transfer>> m_New;
    std::vector<std::shared_ptr<Transfer>> m_Stopped;
    bool m_IsSettling = false;
    bool m_HasNothingHappened = true;               // between the latest two calls of Settle
    bool m_IsEnding = false;

    void* m_Multi;                                  // libcurl's; all below belongs to the transfer thread
    std::vector<std::unique_ptr<Running>> m_Running;
    std::deque<std::shared_ptr<Transfer>> m_Waiting;  // for their turn
    std::set<int> m_Sockets;                        // those to this machine
    std::map<int, std::uint64_t> m_BytesMoved;      // on each of them, at the latest Settle
    std::uint64_t m_MovedInAll = 0;                 // bytes moved on all m_Sockets when GiveUpOnDeafPeers last looked
    std::chrono::steady_clock::time_point m_StillSince;  // when m_MovedInAll last changed, or the main thread last didn't wait

    std::thread m_Thread;                           // last: it uses all of the above
};
