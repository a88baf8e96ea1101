#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// For runs with frames of a fixed length: peers, the servers that the game is connected to, can keep the engine's clock if they
// run on this machine, so that every run sees the same bytes in the same frame. A peer that does so also listens on the abstract
// Unix socket "omni-server:PORT". For the main thread, except for Seconds and the functions about sockets.
namespace PeerClock {

// The main loop calls this at the beginning of each frame when frames have a fixed length. Tells the peers the engine's real
// time since start; returns when all that is due by then has been sent and taken in. False: some peer does not keep this
// clock, so this frame has to take its real time.
bool Advance(double seconds);

// For a caller that waits without letting frames pass. If all peers keep this clock, time goes on by one frame for them and
// for Seconds, but not for the game; else a moment of real time passes. Returns how many seconds that was.
double PassMoment();

// The time by which FTP transfers count their time-outs. From the first frame of a fixed length on, it is the time of the frames,
// with what PassMoment has added; until then, real time. Any thread.
double Seconds();

// Whether all peers keep this clock, as the latest Advance or PassMoment has found. If so, only look at the results of
// other threads right after those calls: else one run would see them a frame earlier than another.
bool IsKept();

// To be called before a connection is opened, so that the peer keeps this clock from the first byte on. Does nothing when frames
// take their real time.
void Greet(std::string_view host, int port);

struct Peer {
    std::string Host;
    int Port;
};

// Connections on another thread that frames of a fixed length wait for. Takes part from its construction to its destruction.
class Partner {
public:
    Partner();
    virtual ~Partner();
    Partner(const Partner&) = delete;
    Partner& operator=(const Partner&) = delete;

    // Returns once all that was handed over is sent, and all that has arrived is taken in. Never waits for another machine, and
    // only about a second for a peer that doesn't read. False if bytes went to or came from a peer on this machine since the last
    // call, or if some haven't reached that peer yet.
    virtual bool Settle() = 0;
    // The peers that it still talks to, including those on other machines. None when nothing is under way.
    virtual std::vector<Peer> Peers() = 0;
};

bool IsThisMachine(std::string_view host);

// About the socket of a TCP connection.
bool IsSent(int socket);       // connected, and all bytes are on their way
bool IsDelivered(int socket);  // the other side has confirmed all bytes
std::uint64_t BytesMoved(int socket);      // so far, both ways
std::uint64_t BytesDelivered(int socket);  // so far
// To be called after each read: the peer waits until it knows that its bytes have arrived, and the system would tell it
// up to 40 ms later.
void Acknowledge(int socket);

}  // namespace PeerClock
