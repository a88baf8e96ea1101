#pragma once

#include <string>
#include <string_view>
#include <vector>

// Lets frames of a fixed length and the peers on this machine share one clock, so that every run sees the same bytes
// in the same frame. A peer that keeps this clock listens on the abstract socket "omni-server:PORT" too. Main thread
// only, except for IsQuiet.
namespace PeerClock {

// The main loop calls this first in phase 1 when frames have a fixed time, once before the first frame too. Sends the
// peers the engine's real time since start; returns when everything that is due has been sent and taken in, and when
// worker jobs have ended. False: some peer does not keep this clock, so this frame has to take its real time.
bool Advance(double seconds);

// Whoever opens a connection calls this before, so that the peer's clock stands still from the first byte on. Does
// nothing when frames take their real time.
void Greet(std::string_view host, int port);

struct Peer {
    std::string Host;
    int Port;
};

// Work on another thread that frames of a fixed length wait for: transfers, a connection, a hashing or unpacking job.
// It takes part from its construction to its destruction.
class Partner {
public:
    Partner();
    virtual ~Partner();
    Partner(const Partner&) = delete;
    Partner& operator=(const Partner&) = delete;

    // Whom it is talking to at present. None for a job that stays on this machine, or when nothing is under way.
    virtual std::vector<Peer> Peers() = 0;
    // Returns once all that was handed over is sent and delivered, all that has arrived is taken in and posted to the
    // main thread, and jobs have ended. Called on the main thread, before and after the peers are told the time.
    virtual void Settle() = 0;
};

// True when a connected socket's own bytes are delivered and none wait to be read. Any thread.
bool IsQuiet(int socket);

}  // namespace PeerClock
