#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Lets frames of a fixed length and the peers on this machine share one clock, so that every run sees the same bytes
// in the same frame. A peer that keeps this clock also listens on the abstract socket "omni-server:PORT".
// For the main thread; the functions about sockets are for any.
namespace PeerClock {

// The main loop calls this first in phase 1 when frames have a fixed time, and once before the first frame. Tells the
// peers the engine's real time since start; returns when all that is due by then has been sent and taken in, and when
// worker jobs have ended. False: some peer does not keep this clock, so this frame has to take its real time.
bool Advance(double seconds);

// For a caller that waits without letting frames pass: time goes on by one frame for the peers alone, or by a moment of real
// time when some peer does not keep this clock. Returns how long that was.
double PassMoment();

// The time by which connections count their time-outs. While frames have a fixed length it is theirs, with what
// PassMoment has added; else real time. Any thread.
double Seconds();

// Whether all peers keep this clock, as the latest Advance or PassMoment has found. If so, only look at the results of
// other threads right after those calls: else one run would see them a frame earlier than another.
bool IsKept();

// Whoever opens a connection calls this first, so that the peer's clock stands still from the first byte on. Does
// nothing when frames take their real time.
void Greet(std::string_view host, int port);

struct Peer {
    std::string Host;
    int Port;
};

// Work on another thread that such frames wait for: transfers, a connection, a hashing or unpacking job. Takes part
// from its construction to its destruction.
class Partner {
public:
    Partner();
    virtual ~Partner();
    Partner(const Partner&) = delete;
    Partner& operator=(const Partner&) = delete;

    // Returns once all that was handed over is sent, all that has arrived is taken in, and jobs have ended; but never
    // waits for another machine. True when nothing was sent or received since the last call, and a peer on this machine
    // has everything that was sent before.
    virtual bool Settle() = 0;
    // Whom it still talks to. None for a job that stays on this machine, or when nothing is under way.
    virtual std::vector<Peer> Peers() = 0;
};

bool IsThisMachine(std::string_view host);

// For threads that own a connection.
bool IsSent(int socket);       // connected, and all bytes are on their way
bool IsDelivered(int socket);  // the other side has confirmed them
std::uint64_t BytesMoved(int socket);      // so far, both ways
std::uint64_t BytesDelivered(int socket);  // so far
// To be called after each read: the peer waits until it knows that its bytes have arrived, and the system would tell it
// up to 40 ms later.
void Acknowledge(int socket);

}  // namespace PeerClock
