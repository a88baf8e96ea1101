/*
 * Connects TcpClient to a Listener in the same process and checks both directions byte by byte, as
 * well as slow, silent and flooding servers. A frame is a four-byte header and a payload, which
 * may be packed with zlib, and the cipher runs over both. Listener has no thread, so a test has to
 * call Accept after Connect and before it uses Say or Hear. Received payloads wait in the client
 * until DequeuePacket takes them, even after the connection has ended.
 */
#include "client/net/TcpClient.h"

#include "client/net/TcpClientConnector.h"
#include "engine/codec/RC4.h"
#include "engine/codec/Zlib.h"
#include "engine/device/MainThread.h"
#include "engine/object/Class.h"
#include "engine/web/HostSearch.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/web/FarServer.h"

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <netinet/in.h>
#include <random>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A server without a thread: the test calls each of its steps.
class Listener {
public:
    // `room` limits the receive buffer, in bytes; 0: the system's default.
    explicit Listener(int room = 0) : m_Socket(socket(AF_INET, SOCK_STREAM, 0)) {
        if (room)
            setsockopt(m_Socket, SOL_SOCKET, SO_RCVBUF, &room, sizeof room);
        // Port 0 lets the system choose a free one, which getsockname reads back below.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_ANY)}, {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(m_Socket, reinterpret_cast<sockaddr*>(&address), size), 0);
        EXPECT_EQ(listen(m_Socket, 9), 0);
        getsockname(m_Socket, reinterpret_cast<sockaddr*>(&address), &size);
        Port = ntohs(address.sin_port);
    }
    ~Listener() {
        HangUp();
        close(m_Socket);
    }

    void Accept() { m_Client = accept(m_Socket, nullptr, nullptr); }
    void HangUp() {
        // Resets the socket, so that the destructor doesn't close it a second time.
        if (m_Client >= 0)
            close(std::exchange(m_Client, -1));
    }
    // Sends the pieces one by one, so that they arrive separately.
    void Say(const std::vector<std::string>& pieces) {
        for (const std::string& piece : pieces) {
            // MSG_NOSIGNAL, because the client may hang up during a send, and SIGPIPE would end
            // the test process.
            send(m_Client, piece.data(), piece.size(), MSG_NOSIGNAL);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    }
    std::string Hear(std::size_t size) {
        std::string heard(size, '\0');
        EXPECT_EQ(recv(m_Client, heard.data(), size, MSG_WAITALL), static_cast<ssize_t>(size));
        return heard;
    }

    int Port = 0;

private:
    int m_Socket;
    int m_Client = -1;
};

std::vector<std::string> TakeAll(TcpClient& client) {
    std::vector<std::string> payloads;
    while (auto payload = client.DequeuePacket())
        payloads.push_back(std::move(*payload));
    return payloads;
}

std::string Word(std::uint32_t word) { return std::string(reinterpret_cast<const char*>(&word), 4); }

// Begins with a fresh cipher each time. RC4 combines the bytes with a key stream by XOR, so the
// same function also deciphers.
std::string Enciphered(std::string bytes) {
    RC4 cipher;
    cipher.SetKey("the key");
    cipher.Crypt(bytes);
    return bytes;
}

}  // namespace

TEST(TcpClient, ReadsFramesHoweverTheyArriveAndWhateverIsWrongWithOne) {
    Listener server;
    TcpClient client("localhost", server.Port, true);
    ASSERT_TRUE(client.Connect());
    server.Accept();
    const std::string packed = Zlib::Compress(std::string(1000, 'a')), broken = "no zlib stream";
    // The first header arrives in three pieces. Its low 16 bits are the length, and 0x40000000
    // marks a packed payload. 0xBFFF0002 sets the other upper bits, which must not matter: the
    // length is 2. A packed payload that can't be unpacked is dropped with a log line, and the
    // frame after it is still read. The last header announces 100 bytes but 4 come, so it yields
    // nothing.
    server.Say({"\3"s, "\0"s, "\0\0ab"s, "c"s + Word(0), Word(0xBFFF0002) + "de"});
    server.Say({Word(0x40000000 | static_cast<std::uint32_t>(broken.size())) + broken,
                Word(0x40000000 | static_cast<std::uint32_t>(packed.size())) + packed, Word(100) + "half"});
    server.HangUp();
    const Logged log;
    while (client.Connected())
        std::this_thread::yield();
    EXPECT_THAT(TakeAll(client), ElementsAre("abc", "", "de", std::string(1000, 'a')));
    // The log lines wait for the main thread, and appear when the test runs what was posted to it.
    MainThread::RunPosted();
    EXPECT_THAT(log.Lines, ElementsAre("info: These bytes are no zlib stream.", "info: Close Socket"));
}

TEST(TcpClient, WritesWhatTheServersRead) {
    Listener server;
    TcpClient client("127.0.0.1", server.Port, true);
    client.SetKey("the key");
    client.Send("lost, and not counted by the cipher");
    ASSERT_TRUE(client.Connect());
    server.Accept();

    std::mt19937 random(1);
    std::string noise(70'000, '\0');
    for (char& byte : noise)
        byte = static_cast<char>(random());
    // Noise doesn't shrink when packed. 70,000 bytes can't be told in a length of 16 bits, while
    // 65,500 leave room for the few bytes that zlib adds.
    const std::string longest = noise.substr(0, 65'500);
    const Logged log;
    // 128 bytes are still sent as they are; from 129 on they are packed.
    EXPECT_TRUE(client.Send(std::string(128, 'a')));
    EXPECT_TRUE(client.Send(std::string(129, 'b')));
    EXPECT_FALSE(client.Send(noise));
    EXPECT_TRUE(client.Send(longest));
    EXPECT_THAT(log.Lines, ElementsAre(HasSubstr("too long to be sent")));

    const std::string packed = Zlib::Compress(std::string(129, 'b')), last = Zlib::Compress(longest);
    const std::string expected = Word(128) + std::string(128, 'a') + Word(0x40000000 | static_cast<std::uint32_t>(packed.size())) + packed +
                                 Word(0x40000000 | static_cast<std::uint32_t>(last.size())) + last;
    EXPECT_EQ(Enciphered(server.Hear(expected.size())), expected);
}

TEST(TcpClient, EachConnectionBeginsWithTheKey) {
    Listener server;
    TcpClient client("127.0.0.1", server.Port, false);
    client.SetKey("the key");
    for (const std::string word : {"one", "two"}) {
        ASSERT_TRUE(client.Connect());
        server.Accept();
        // The client has to start the key stream anew for each connection, or it couldn't read the
        // header of "two".
        server.Say({Enciphered(Word(3) + word)});
        server.HangUp();
        while (client.Connected())
            std::this_thread::yield();
        EXPECT_THAT(TakeAll(client), ElementsAre(word));
    }
}

TEST(TcpClient, AServersNameMayTakeLongToBeFound) {
    Listener server;
    FrameLoop loop(0.1);
    const auto client = std::make_shared<TcpClient>(FarServer::Name, server.Port, false);
    const auto connector = std::make_shared<TcpClientConnector>(client);
    const RoutineHandle connecting = Witness::Create("Player")->StartRoutine(connector->Connect());
    // 80 frames of 0.1 seconds make 8 seconds, in which the attempt must not give up.
    loop.Run(80);
    EXPECT_FALSE(connecting.HasEnded());
    FarServer::BeFound();
    for (; !connecting.HasEnded(); loop.Run())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(connector->Connected());

    HostSearch search(FarServer::Name, server.Port);
    search.WaitForEnd();
    const auto first = search.NextAddresses(), second = search.NextAddresses();
    // The name has two addresses, and each call begins with the other one, so a further attempt
    // doesn't start at the same dead address.
    EXPECT_THAT(second, ElementsAre(first[1], first[0])) << "one of them may be dead";
    EXPECT_EQ(search.NextAddresses(), first);
}

// With IsDelivering, the client can tell a ping that waits behind a long message from a dead line.
TEST(TcpClient, KnowsWhetherASlowServerStillHears) {
    Listener server(4000);
    TcpClient client("127.0.0.1", server.Port, false);
    EXPECT_FALSE(client.IsDelivering());
    ASSERT_TRUE(client.Connect());
    server.Accept();
    client.Send(std::string(45'000, 'a'));
    const auto isDelivering = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return client.IsDelivering();
    };
    while (isDelivering()) {  // until the receive buffer is full
    }
    server.Hear(20'000);
    EXPECT_TRUE(isDelivering());
    // The payload isn't packed here, so 45,000 bytes and the header of 4 have to arrive.
    server.Hear(45'004 - 20'000);
    EXPECT_FALSE(isDelivering()) << "all of it has arrived";
}

TEST(TcpClient, HangsUpOnAServerThatSaysMoreThanAnybodyTakes) {
    Listener server;
    const FrameLoop loop;  // its fixed frame time lets the client read without pauses
    TcpClient client("127.0.0.1", server.Port, true);
    ASSERT_TRUE(client.Connect());
    server.Accept();
    std::string flood;
    // Each frame takes 65,539 bytes, so 763 of them are sent. The client has to give up on its
    // own, as the test hangs up nowhere.
    while (flood.size() < 50'000'000)
        flood += Word(65'535) + std::string(65'535, 'a');
    server.Say({flood});
    while (client.Connected())
        std::this_thread::yield();
    EXPECT_EQ(client.DequeuePacket(), std::string(65'535, 'a'));
}

TEST(TcpClient, NobodyWaitsForAServerThatSaysNothing) {
    const Listener server;  // the system accepts connections for it
    auto shortest = std::chrono::nanoseconds::max();
    for (int i = 0; i < 5; ++i) {  // a busy machine may be late, but not each time
        TcpClient client("127.0.0.1", server.Port, false);
        ASSERT_TRUE(client.Connect());
        // 200 frames of 65,004 bytes are about 13 MB. Close has to drop what is still waiting,
        // since this server never reads.
        for (int j = 0; j < 200; ++j)
            client.Send(std::string(65'000, 'x'));  // all together, more than the system's buffers hold
        const auto begin = std::chrono::steady_clock::now();
        client.Close();
        shortest = std::min<std::chrono::nanoseconds>(shortest, std::chrono::steady_clock::now() - begin);
    }
    EXPECT_LT(shortest, std::chrono::milliseconds(16));
}
