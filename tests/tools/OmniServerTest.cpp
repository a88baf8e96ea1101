/*
 * Starts the server as a process of its own and checks over sockets how it answers web requests,
 * follows rules for failures, logs players in and keeps time. Client speaks HTTP byte for byte,
 * Player exchanges the game's messages, and Keeper sets the server's clock. The fixture makes a
 * new folder for each test and removes it at the end. Usually the server is given only the folder
 * `site` in it, and `secret.txt` lies beside that.
 */
#include "client/net/PacketHead.h"
#include "client/net/TcpClient.h"
#include "client/net/messages/Packet.pb.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstddef>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <thread>
#include <utility>

using testing::AllOf;
using testing::Contains;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

// A TCP client that sends exactly the bytes that a test gives it.
class Client {
public:
    explicit Client(int port) : m_Socket(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(uint16_t(port));
        EXPECT_EQ(connect(m_Socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    }
    ~Client() { Leave(); }
    // A copy would close the same socket a second time.
    Client(const Client&) = delete;
    Client& operator=(const Client&) = delete;

    void Say(const std::string& text) { EXPECT_EQ(send(m_Socket, text.data(), text.size(), 0), ssize_t(text.size())); }

    // Leaves -1 behind, so the destructor can call this again. It then closes nothing, rather than
    // a socket that has got the same number in the meantime.
    void Leave() { close(std::exchange(m_Socket, -1)); }

    // What has arrived by now.
    std::string Hear() {
        std::string heard;
        char buffer[65536];
        const int on = 1;
        // MSG_DONTWAIT makes recv fail rather than wait when nothing is left, which ends the loop.
        for (ssize_t count; (count = recv(m_Socket, buffer, sizeof buffer, MSG_DONTWAIT)) > 0;)
            heard.append(buffer, size_t(count));
        // A sender may hold back a small piece until the one before is acknowledged, so this asks
        // for acknowledgement without delay. The system can fall back to delaying, so the option
        // is set anew each time.
        setsockopt(m_Socket, IPPROTO_TCP, TCP_QUICKACK, &on, sizeof on);
        return heard;
    }

    // All until the server ends the connection.
    std::string HearAll() {
        std::string heard;
        char buffer[65536];
        // recv waits here, and gives 0 when the server closes. A request for this method therefore
        // needs "Connection: close", or the test would wait as long as the server keeps the
        // connection.
        for (ssize_t count; (count = recv(m_Socket, buffer, sizeof buffer, 0)) > 0;)
            heard.append(buffer, size_t(count));
        return heard;
    }

private:
    int m_Socket;
};

// Tells a server the time, as a client with frames of a fixed length does.
class Keeper {
public:
    explicit Keeper(int port) : m_Socket(socket(AF_UNIX, SOCK_STREAM, 0)) {
        sockaddr_un address{};
        address.sun_family = AF_UNIX;
        const std::string name = "omni-server:" + std::to_string(port);
        // The first byte of the path stays 0, which on Linux puts the name in the abstract
        // namespace, without a file. Such a name has no end mark, so the size must be exact: for
        // port 8080 it is 2 + 1 + 16 = 19 bytes.
        std::memcpy(address.sun_path + 1, name.data(), name.size());
        const auto size = socklen_t(offsetof(sockaddr_un, sun_path) + 1 + name.size());
        EXPECT_EQ(connect(m_Socket, reinterpret_cast<sockaddr*>(&address), size), 0);
    }
    ~Keeper() { close(m_Socket); }
    Keeper(const Keeper&) = delete;
    Keeper& operator=(const Keeper&) = delete;

    // Returns only after the server's "ok". By then the server has delivered what was due at this
    // time, so a test can call Hear right away. MSG_NOSIGNAL turns a lost server into a failed
    // assertion instead of a signal that ends the whole program.
    void Tell(const std::string& seconds) {
        const std::string line = seconds + "\n";
        ASSERT_EQ(send(m_Socket, line.data(), line.size(), MSG_NOSIGNAL), ssize_t(line.size()));
        char answer[3];
        ASSERT_EQ(recv(m_Socket, answer, sizeof answer, MSG_WAITALL), 3);
        EXPECT_EQ(std::string(answer, 3), "ok\n");
    }

private:
    int m_Socket;
};

// A client of the game server.
class Player {
public:
    explicit Player(const ServerProcess& server) : m_Client("127.0.0.1", server.GamePort, true) {
        // The same key that the tests give the server with `--key`.
        m_Client.SetKey("12345678");
        EXPECT_TRUE(m_Client.Connect());
    }

    // Sends a message. Returns the body of the next message with the id `answer`; nothing if the server ends the connection.
    std::string Ask(Packet::ID id, const std::string& body, Packet::ID answer) {
        // The first message gets the number 1, and each one after it the next.
        m_Client.Send(PacketHead(id, ++m_Said, 0).ToArray() + body);
        // Packets that arrived before the connection ended may still be in the queue, so the loop
        // ends only when both are over. Messages with other ids are noted in Heard and passed
        // over.
        while (m_Client.Connected() || m_Client.PacketsWaiting())
            if (const auto packet = m_Client.DequeuePacket()) {
                PacketHead head;
                head.ParseFromArray(*packet);
                Heard.push_back(head._id);
                if (head._id == answer)
                    return packet->substr(PacketHead::Length);
            }
        return {};
    }

    // Takes two steps: the account's name is exchanged for a token, and the token for the entry to
    // the game. It returns after GAMEREADY_NTF, so the next call finds the player logged in.
    void LogIn(const std::string& name) {
        Packet::LoginReq account;
        account.set_account(name);
        account.set_mode(Packet::LoginReq::MODE_LOGIN_REGISTER);
        Packet::LoginRep known;
        known.ParseFromString(Ask(Packet::LOGIN_REQ, account.SerializeAsString(), Packet::LOGIN_REP));
        Packet::TokenLoginReq login;
        *login.mutable_token() = known.token();
        login.set_isfirst(true);
        Ask(Packet::TOKEN_LOGIN_REQ, login.SerializeAsString(), Packet::GAMEREADY_NTF);
    }

    std::vector<int> Heard;  // the ids of all messages from the server

private:
    TcpClient m_Client;
    std::uint16_t m_Said = 0;
};

class OmniServer : public testing::Test {
protected:
    OmniServer() {
        // An array and not a pointer to a literal, because mkdtemp writes the folder's real name
        // over the six X.
        char name[] = "/tmp/omni-server-test-XXXXXX";
        Folder = mkdtemp(name);
        Write("site/hello.txt", "0123456789");
        Write("site/sub/a b+c.json", "{}");
        Write("secret.txt", "secret");
    }
    ~OmniServer() override { std::filesystem::remove_all(Folder); }

    void Write(const std::string& name, const std::string& text) const {
        const std::filesystem::path path = Folder + "/" + name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << text;
    }

    // Uses a connection of its own for each request and asks the server to close it, which is what
    // ends HearAll. Each line in `headers` must bring its own line break, since the empty line
    // that ends the header follows directly.
    static std::string Ask(const ServerProcess& server, const std::string& request, const std::string& headers = {}) {
        Client client(server.Port());
        client.Say(request + " HTTP/1.1\r\nHost: x\r\nConnection: close\r\n" + headers + "\r\n");
        return client.HearAll();
    }

    static std::string HeaderOf(const std::string& reply, const std::string& name) {
        // The 4 stands for the line break before the name and the colon and space after it. The
        // reply must have the header, because this isn't checked.
        const size_t start = reply.find("\r\n" + name + ": ") + name.size() + 4;
        return reply.substr(start, reply.find("\r\n", start) - start);
    }

    std::string Folder;
};

}  // namespace

TEST_F(OmniServer, GivesFilesAsUsualClientsExpect) {
    const ServerProcess server({Folder + "/site"});
    const std::string whole = Ask(server, "GET /hello.txt");
    EXPECT_THAT(whole, AllOf(StartsWith("HTTP/1.1 200 OK\r\n"), HasSubstr("Content-Length: 10\r\n"),
                             HasSubstr("Content-Type: text/plain; charset=utf-8\r\n"), EndsWith("\r\n\r\n0123456789")));
    // The tag and the date are taken from a real reply, so that the cases below can send them back
    // as a client with a cached copy would.
    const std::string tag = HeaderOf(whole, "ETag");
    const std::string date = HeaderOf(whole, "Last-Modified");

    // Both ends of a range count: 2-4 gives the three bytes 234. `-1` means the last byte, and
    // `10-` begins behind the ten bytes there are, hence 416. `4-2` is no valid range and is
    // ignored, so the whole file comes. A range with If-Range holds only while the tag fits;
    // otherwise the file has changed and comes whole.
    const struct {
        std::string Request, Headers, Start, End;
    } cases[] = {
        {"HEAD /hello.txt", "", "HTTP/1.1 200 OK", "charset=utf-8\r\nConnection: close\r\n\r\n"},
        {"GET /sub/a%20b%2Bc.json?v=17", "", "HTTP/1.1 200 OK", "{}"},
        {"GET /none", "", "HTTP/1.1 404 Not Found", "Not Found\n"},
        {"GET /sub", "", "HTTP/1.1 404 Not Found", "Not Found\n"},
        {"GET /mail", "", "HTTP/1.1 404 Not Found", "Not Found\n"},
        {"GET /../secret.txt", "", "HTTP/1.1 404 Not Found", "Not Found\n"},
        {"GET /sub/%2e%2e/%2e%2e/secret.txt", "", "HTTP/1.1 404 Not Found", "Not Found\n"},
        {"GET /hello.txt%00.png", "", "HTTP/1.1 400 Bad Request", "Bad Request\n"},
        {"GET /%zz", "", "HTTP/1.1 400 Bad Request", "Bad Request\n"},
        {"DELETE /hello.txt", "", "HTTP/1.1 405 Method Not Allowed", "Method Not Allowed\n"},
        {"GET /hello.txt", "Range: bytes=2-4\r\n", "HTTP/1.1 206 Partial Content", "\r\n\r\n234"},
        {"GET /hello.txt", "Range: bytes=7-\r\n", "HTTP/1.1 206 Partial Content", "\r\n\r\n789"},
        {"GET /hello.txt", "Range: bytes=-1\r\n", "HTTP/1.1 206 Partial Content", "\r\n\r\n9"},
        {"GET /hello.txt", "Range: bytes=10-\r\n", "HTTP/1.1 416 Range Not Satisfiable", "Range Not Satisfiable\n"},
        {"GET /hello.txt", "Range: bytes=4-2\r\n", "HTTP/1.1 200 OK", "\r\n\r\n0123456789"},
        {"GET /hello.txt", "Range: bytes=2-4\r\nIf-Range: " + tag + "\r\n", "HTTP/1.1 206", "\r\n\r\n234"},
        {"GET /hello.txt", "Range: bytes=2-4\r\nIf-Range: \"old\"\r\n", "HTTP/1.1 200 OK", "\r\n\r\n0123456789"},
        {"GET /hello.txt", "If-None-Match: \"old\", " + tag + "\r\n", "HTTP/1.1 304 Not Modified", "\r\n\r\n"},
        {"GET /hello.txt", "If-None-Match: \"old\"\r\nIf-Modified-Since: " + date + "\r\n", "HTTP/1.1 200 OK", "789"},
        {"GET /hello.txt", "If-Modified-Since: " + date + "\r\n", "HTTP/1.1 304 Not Modified", "\r\n\r\n"},
        {"GET /hello.txt", "If-Modified-Since: Thu, 01 Jan 1970 00:00:00 GMT\r\n", "HTTP/1.1 200 OK", "789"},
    };
    // If both conditions are sent, the tag decides: an old tag brings the file although the date
    // fits. The dots in a path are judged after decoding, so %2e%2e leads out of the folder no
    // more than the plain dots do.
    for (const auto& one : cases)
        EXPECT_THAT(Ask(server, one.Request, one.Headers), AllOf(StartsWith(one.Start), EndsWith(one.End)))
            << one.Request << "\n"
            << one.Headers;
}

TEST_F(OmniServer, EchoesFormsAndKeepsTheConnection) {
    const ServerProcess server({Folder + "/site"});
    Client client(server.Port());
    // The body "a=%26&b" has 7 bytes, of which 4 come now and 3 together with the next request.
    // The server has to wait for the rest and then find the new request right behind it. The form
    // comes back as it was sent, with %26 not decoded.
    client.Say("POST /form HTTP/1.1\r\nContent-Type: application/x-www-form-urlencoded\r\nContent-Length: 7\r\n\r\na=%2");
    client.Say("6&bPOST /form HTTP/1.1\r\nContent-Length: 1\r\nConnection: close\r\n\r\nz");
    EXPECT_EQ(client.HearAll(),
              "HTTP/1.1 200 OK\r\nContent-Length: 7\r\nContent-Type: application/x-www-form-urlencoded\r\n\r\na=%26&b"
              "HTTP/1.1 200 OK\r\nContent-Length: 1\r\nConnection: close\r\n\r\nz");
}

TEST_F(OmniServer, FailsAsTheAddressOrTheRulesSay) {
    // The first rule that fits is used until its `times` are spent: two requests get 503, and the
    // third falls to the second rule. It gets one byte, "f", while Content-Length still says 5. So
    // the order of the first three cases matters.
    Write("rules", "# comment\n/first* times=2 status=503\n/first* cut=1\n*.json status=0\n");
    Write("site/first.txt", "first");
    const ServerProcess server({"--rules", Folder + "/rules", Folder + "/site"});
    const std::string plain = "HTTP/1.1 200 OK";
    // A status from a rule or address replaces only the status, and the body stays: "first" with
    // 503, "Not Found" with 500. Values in an address are decoded, so %3D gives "text/x=y". A
    // decoded line break in a redirect would begin a header of its own, so it is refused.
    const struct {
        std::string Path, Start, End;
    } cases[] = {
        {"/first.txt", "HTTP/1.1 503 Service Unavailable", "\r\n\r\nfirst"},
        {"/first.txt", "HTTP/1.1 503 Service Unavailable", "\r\n\r\nfirst"},
        {"/first.txt", plain, "Content-Length: 5\r\nContent-Type: text/plain; charset=utf-8\r\nConnection: close\r\n\r\nf"},
        {"/sub/a%20b+c.json", "", ""},
        {"/hello.txt?v=1&cut=4&type=text/x%3Dy", plain, "Content-Type: text/x=y\r\nConnection: close\r\n\r\n0123"},
        {"/none?status=500", "HTTP/1.1 500 Internal Server Error", "Not Found\n"},
        {"/hello.txt?redirect=http://127.0.0.1/x%3Fy", "HTTP/1.1 302 Found\r\nLocation: http://127.0.0.1/x?y\r\n", ""},
        {"/hello.txt?redirect=x%0d%0aSet-Cookie:a", "HTTP/1.1 400 Bad Request", "line break in redirect\n"},
        {"/hello.txt?rate=-5", "HTTP/1.1 400 Bad Request", "no good value for rate: -5\n"},
    };
    for (const auto& one : cases)
        EXPECT_THAT(Ask(server, "GET " + one.Path), AllOf(StartsWith(one.Start), EndsWith(one.End))) << one.Path;
    // A rule without `times` isn't used up: the second request gets no reply either.
    EXPECT_THAT(Ask(server, "GET /sub/a%20b+c.json"), IsEmpty());
}

TEST_F(OmniServer, ListsItsOwnGameServerAndPacks) {
    Write("site/meadow/server_list.json", R"({"patch_url": "https://play.example.org/1", "servers": ["{game}"]})");
    Write("site/wood/server_list.json", R"({"patch_url": "https://play.example.org/2", "servers": ["{game}"]})");
    Write("site/heath/server_list.json", R"({"patch_url": )");
    const std::string site = Folder + "/site";
    // `{game}` in a list becomes the address of the game server. `patch_url` goes only where packs
    // are given, as for meadow; wood has none and keeps it. The list in heath has packs too but is
    // broken JSON, so it comes as it is.
    const ServerProcess server({"--game", "0", "--key", "12345678", site, "meadow/assets=" + site, "heath/assets=" + site});
    const std::string game = "127.0.0.1:" + std::to_string(server.GamePort);
    EXPECT_THAT(Ask(server, "GET /meadow/server_list.json"), AllOf(HasSubstr(game), Not(HasSubstr("patch_url"))));
    EXPECT_THAT(Ask(server, "GET /wood/server_list.json"), AllOf(HasSubstr(game), HasSubstr("play.example.org/2")));
    EXPECT_THAT(Ask(server, "GET /heath/server_list.json"), EndsWith("{\"patch_url\": "));
}

TEST_F(OmniServer, KnowsAPlayerByHisLatestAccountOnly) {
    const ServerProcess server({"--game", "0", "--key", "12345678", Folder});
    Player first(server), second(server);
    first.LogIn("Ada");
    first.LogIn("Bob");
    second.LogIn("Ada");
    // Messages come in order, so a logout caused by the second player's login would be noted in
    // Heard before the answer to this ping. If the server still took the first player for Ada, it
    // would send one.
    first.Ask(Packet::CLIENT_PING, "", Packet::CLIENT_PING);
    EXPECT_THAT(first.Heard, Not(Contains(Packet::LOGOUT_NTF)));
}

TEST_F(OmniServer, OutlivesAClientWhoMakesNoSense) {
    Write("rules", "game/LOGIN_REQ delay=0.01\n");
    const ServerProcess server({"--game", "0", "--key", "12345678", "--rules", Folder + "/rules", Folder + "/site"});
    // A single byte 0xff begins a number that never ends, so it can't be read as a message. Ask
    // returns when the server answers or ends the connection, and the request after it shows that
    // the server still runs.
    Player(server).Ask(Packet::LOGIN_REQ, "\xff", Packet::LOGIN_REP);
    EXPECT_THAT(Ask(server, "GET /hello.txt"), EndsWith("0123456789"));
}

TEST_F(OmniServer, LetsAClientKeepItsClock) {
    const ServerProcess server({"--http", "0", "--http", "0", Folder + "/site"});
    ASSERT_EQ(server.Ports.size(), 2u);
    // The header is due 0.5 seconds after the request, and the body follows with ten bytes a
    // second. From 100 on, the header comes at 100.5, and at 100.8 three bytes have come, "012".
    const std::string late = "GET /hello.txt?delay=0.5&rate=10 HTTP/1.1\r\n\r\n";
    {
        // The keeper knows only the first port, but its time also rules the requests on the second
        // one.
        Keeper keeper(server.Ports[0]);
        Client first(server.Ports[0]);
        Client second(server.Ports[1]);
        first.Say("GET /hello.txt HTTP/1.1\r\n\r\n");
        second.Say(late);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        EXPECT_EQ(first.Hear(), "") << "nothing happens before the clock moves";

        // Requests sent before the first time is told count from that time, so the late one is due
        // at 100.5 and not at 100.499999999.
        keeper.Tell("100.000000000");
        EXPECT_THAT(first.Hear(), EndsWith("0123456789"));
        first.Say("GET /hello.txt HTTP/1.1\r\n\r\n");
        keeper.Tell("100.499999999");
        EXPECT_THAT(first.Hear(), EndsWith("0123456789"));
        EXPECT_EQ(second.Hear(), "");
        keeper.Tell("100.500000000");
        EXPECT_THAT(second.Hear(), EndsWith("\r\n\r\n"));
        keeper.Tell("100.800000000");
        EXPECT_EQ(second.Hear(), "012");
        keeper.Tell("200.000000000");
        EXPECT_EQ(second.Hear(), "3456789");
        // The reply stops after four bytes and stays silent, even 700 seconds later.
        first.Say("GET /hello.txt?mute=4 HTTP/1.1\r\n\r\n");
        keeper.Tell("200.050000000");
        EXPECT_THAT(first.Hear(), EndsWith("\r\n\r\n0123"));
        keeper.Tell("900.000000000");
        EXPECT_EQ(first.Hear(), "");
        // Still waits for its delay when the block ends and the clients and the keeper go, so the
        // server also has to cope with a request that nobody awaits.
        second.Say(late);
        keeper.Tell("900.100000000");
    }
    // Nobody tells the server the time any more: its clock runs by itself.
    EXPECT_THAT(Ask(server, "GET /hello.txt?delay=0.01"), EndsWith("0123456789"));
}

TEST_F(OmniServer, HasDeliveredEverythingWhenTheKeeperIsAnswered) {
    // Far more than the buffers of sockets hold: the client has to receive it while `Tell` waits for the server's answer.
    const std::string large(30'000'000, 'x');
    Write("site/large", large);
    const ServerProcess server({Folder + "/site"});
    Keeper keeper(server.Port());
    Client client(server.Port());
    Client gone(server.Port());
    client.Say("GET /large HTTP/1.1\r\nConnection: close\r\n\r\n");
    // This client never reads and leaves in the middle of its file. The server must not wait for
    // it, or the keeper would get no answer.
    gone.Say("GET /large HTTP/1.1\r\n\r\n");
    std::string heard;
    std::thread transfer([&] { heard = client.HearAll(); });
    std::thread leaver([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        gone.Leave();
    });
    keeper.Tell("0.000000000");
    // `heard` belongs to the thread until it has ended, so it may be read only after this.
    transfer.join();
    leaver.join();
    // The body begins behind the empty line, 4 bytes after the place that find gives.
    EXPECT_EQ(heard.size() - heard.find("\r\n\r\n") - 4, large.size());
}
