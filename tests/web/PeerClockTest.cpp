/*
 * Runs requests against a server process that follows the time given to PeerClock::Advance, and
 * against plain sockets that know nothing of it. Play steps through 60 frames and writes the state
 * of each request into one text, so that two runs can be compared as a whole. The other tests set
 * the time themselves and look at what Advance returns: true where the shared time holds, false
 * while a foreign peer keeps a request open.
 */
#include "engine/web/PeerClock.h"

#include "engine/device/Folders.h"
#include "engine/web/WebRequest.h"
#include "tests/tools/ServerProcess.h"
#include "tests/web/Listener.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <fstream>

using testing::HasSubstr;

namespace {

class SharedClock : public testing::Test {
protected:
    SharedClock() {
        // The persistent folder is also the site handed to each ServerProcess, so the files are
        // written before a test starts its server.
        std::ofstream(Folders::Persistent() + "/hello.txt") << "0123456789";
        std::ofstream(Folders::Persistent() + "/large.bin") << std::string(500'000, 'x');
    }

    // In seconds, so the server's delay of 0.3 lasts 15 frames.
    static constexpr double Frame = 0.02;
    std::vector<std::string> Site{Folders::Persistent()};
};

// Plays 60 frames, in which requests begin that fail, wait, trickle or follow a redirection. Returns how far each
// request is in each frame, and how it ends.
std::string Play(const ServerProcess& server, double frameSeconds) {
    const std::string site = server.Address(), sameSite = "http://localhost:" + std::to_string(server.Port());
    std::vector<std::shared_ptr<WebRequest>> requests;
    std::string story;
    for (int frame = 0; frame < 60; ++frame) {
        EXPECT_TRUE(PeerClock::Advance(frame * frameSeconds));
        // Seven requests begin in each of the frames 1, 11, 21, 31, 41 and 51, so old and new ones
        // overlap. Request 7 is again the one with the delay.
        if (frame % 10 == 1) {
            requests.push_back(WebRequest::Get(site + "/hello.txt?delay=0.3"));
            requests.push_back(WebRequest::Get(site + "/hello.txt?rate=20"));
            requests.push_back(WebRequest::Get(site + "/large.bin?rate=2000000"));
            requests.push_back(WebRequest::Get(sameSite + "/x?redirect=/none"));
            requests.push_back(WebRequest::Post(site + "/form", {{"a", std::string(300'000, 'x')}}));
            requests.push_back(WebRequest::Get("http://127.0.0.1:1/"));
            requests.push_back(WebRequest::Get(Folders::Packaged() + "/none"));
        }
        for (std::size_t i = 0; i < requests.size(); ++i) {
            // to_string writes six decimals, and a request that ended well has an empty error.
            // Such a line reads "17 0 1.000000 done " with a space at its end.
            story += std::to_string(frame) + " " + std::to_string(i) + " " + std::to_string(requests[i]->Progress());
            story += requests[i]->IsDone() ? " done " + requests[i]->Error() + "\n" : "\n";
        }
    }
    return story;
}

}  // namespace

TEST_F(SharedClock, EveryRunSeesTheSameInTheSameFrame) {
    const std::string first = Play(ServerProcess(Site), Frame);
    // The second run has a new server and starts again at time 0, so equal frames have equal
    // times.
    EXPECT_EQ(first, Play(ServerProcess(Site), Frame));

    // Request 0 begins in frame 1. The server gets it when it is told the time of frame 2, and answers 0.3 seconds later: in frame 17.
    EXPECT_THAT(first, AllOf(HasSubstr("\n16 0 0.000000\n"), HasSubstr("\n17 0 1.000000 done \n")));
    EXPECT_THAT(first, HasSubstr("\n2 3 0.000000 done 404 Not Found\n")) << "with the redirection in the same frame";
    EXPECT_THAT(first, testing::ContainsRegex("\n2 5 0.000000 done Could(n't| not) connect to server\n"));
    EXPECT_THAT(first, HasSubstr("\n2 6 0.000000 done 404 Not Found\n"));
}

TEST_F(SharedClock, NoFrameWaits) {
    const ServerProcess server(Site);
    EXPECT_TRUE(PeerClock::Advance(0));
    const auto request = WebRequest::Get(server.Address() + "/hello.txt?delay=100000");
    // The delay ends within the loop: even counted from hour 1, it is over at 103600 seconds, and
    // hour 30 is at 108000.
    for (int hour = 1; hour <= 30; ++hour)
        EXPECT_TRUE(PeerClock::Advance(hour * 3600));
    EXPECT_EQ(request->Text(), "0123456789");
}

TEST_F(SharedClock, ACallerMayWaitWithinAFrame) {
    const ServerProcess server(Site);
    std::vector<int> frames;
    PeerClock::Advance(0);
    PeerClock::Advance(Frame);
    const auto now = WebRequest::Get(server.Address() + "/hello.txt?delay=0.3");
    while (!now->IsDone()) {
    }
    EXPECT_EQ(*now->Bytes(), "0123456789");

    // The wait has let time pass for the server alone. Later requests still take as many frames as without it.
    const auto later = WebRequest::Get(server.Address() + "/hello.txt?delay=0.3");
    // Starts at 1 because Advance(Frame) above was frame 1. From there the sum is that of the
    // first test: heard in frame 2, answered 15 frames later.
    int frame = 1;
    while (!later->IsDone())
        PeerClock::Advance(++frame * Frame);
    EXPECT_EQ(frame, 17);
}

TEST_F(SharedClock, ACallerMayWaitForSomeTimeOnly) {
    const ServerProcess server(Site);
    // Real time has to come first, as nothing in this test goes back to it after Advance.
    for (const bool isKept : {false, true}) {  // false: in real time
        if (isKept)
            PeerClock::Advance(0);
        const double start = PeerClock::Seconds();
        const auto late = WebRequest::Get(server.Address() + "/hello.txt?delay=0.3");
        const auto silent = WebRequest::Get(server.Address() + "/hello.txt?mute=0");
        EXPECT_FALSE(late->Wait(0.1));
        EXPECT_TRUE(late->Wait(10));
        EXPECT_EQ(late->Text(), "0123456789");
        EXPECT_FALSE(silent->Wait(0.2));
        // The first answer takes 0.3 seconds, and the silent request is waited for 0.2 seconds
        // more.
        EXPECT_GE(PeerClock::Seconds() - start, 0.5);
        silent->Abort();
        EXPECT_TRUE(silent->Wait(0));
    }
}

TEST_F(SharedClock, FramesTakeTheirRealTimeWhileAnotherPeerIsAsked) {
    const Listener listener;
    EXPECT_TRUE(PeerClock::Advance(0));
    const auto request = WebRequest::Get("http://127.0.0.1:" + std::to_string(listener.Port));
    EXPECT_FALSE(PeerClock::Advance(Frame));
    const int client = accept(listener.Socket, nullptr, nullptr);
    char question[1000];
    EXPECT_GT(recv(client, question, sizeof question, 0), 0);
    // The reply names no length, so it is complete only when the connection closes. Until then the
    // request stays open.
    const std::string reply = "HTTP/1.0 200 OK\r\n\r\ntext";
    send(client, reply.data(), reply.size(), 0);
    EXPECT_FALSE(PeerClock::Advance(2 * Frame));
    EXPECT_FALSE(request->IsDone());
    close(client);
    while (!request->IsDone()) {
    }
    EXPECT_EQ(request->Text(), "text");
    EXPECT_TRUE(PeerClock::Advance(3 * Frame));
    EXPECT_TRUE(request->IsDone());
}

TEST_F(SharedClock, FramesGoOnWhenAPeerTakesNothingMore) {
    const Listener listener;
    PeerClock::Advance(0);
    // Nobody accepts the connection or reads from it, so the system's buffers fill up and the rest
    // of the 50 MB stays with the client.
    const auto request = WebRequest::Post("http://127.0.0.1:" + std::to_string(listener.Port), {{"a", std::string(50'000'000, 'x')}});
    const auto start = std::chrono::steady_clock::now();
    for (int frame = 1; frame < 100; ++frame)
        EXPECT_FALSE(PeerClock::Advance(frame * Frame));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10)) << "it is only waited for once";
    EXPECT_FALSE(request->IsDone());
}
