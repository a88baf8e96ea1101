/*
 * Runs WebRequest against a server process and, where a peer has to speak TLS or FTP or misbehave,
 * against a socket that the test plays itself. The fixture writes the files and starts the server;
 * a test then begins a request, usually spins until it is done, and looks at status, error and
 * bytes. Hand-played servers mostly run in a std::jthread, which is joined when the test ends, so
 * the client has to connect as often as the thread accepts. Their Listener is declared before the
 * thread, so that the socket is still open while the thread uses it.
 */
#include "engine/web/WebRequest.h"

#include "engine/codec/TlsStream.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/web/PeerClock.h"
#include "engine/web/WebLogin.h"
#include "tests/codec/OwnCertificate.h"
#include "tests/tools/ServerProcess.h"
#include "tests/web/FarServer.h"
#include "tests/web/Listener.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

using testing::Each;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class WebRequests : public testing::Test {
protected:
    // Folder keeps the first persistent path, because a test may set another one later. The server
    // starts last, when its rules and files are in place.
    WebRequests() : Folder(Folders::Persistent()) {
        Write("site/hello.txt", "0123456789");
        Write("site/empty.txt", "");
        Write("site/large.bin", std::string(3'000'000, 'x'));
        Write("site/greeting.txt", "\xC4\xE3\xBA\xC3");  // in GBK
        Write("site/rare.txt", "\xE9\x46");
        Write("site/quote.txt", "\x93");
        Write("site/shift.txt", "\x0E");
        Write("site/marked.txt", "\xEF\xBB\xBFtext");
        // One request for /once.txt gets 503. Later ones get 404, as the site has no such file.
        Write("rules", "/once.txt times=1 status=503\n");
        Write("package/sub/picture.png", "picture");
        // Lies beside the site and the package, in neither of them, so a request that returns its
        // text has left the permitted folders.
        Write("secret.txt", "secret");
        Folders::SetPackaged(Folder + "/package");
        Server = std::make_unique<ServerProcess>(std::vector<std::string>{"--rules", Folder + "/rules", Folder + "/site"});
    }

    // Creates missing folders on the way, and writes in binary mode so that the bytes of the
    // charset tests stay as they are.
    void Write(const std::string& name, const std::string& text) const {
        const std::filesystem::path path = Folder + "/" + name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << text;
    }

    std::shared_ptr<WebRequest> Get(const std::string& path) const { return WebRequest::Get(Server->Address() + path); }

    // Returns when the request has ended, well or not, and has no time limit. In Spin(*Get(path))
    // the temporary pointer holds the request until Spin returns.
    static void Spin(const WebRequest& request) {
        while (!request.IsDone()) {
        }
    }

    std::string Folder;
    std::unique_ptr<ServerProcess> Server;
};

// Accepts the next client, sends the greeting, and then the answer, once what the client has sent ends with `end`.
void SayOverTls(const Listener& listener, const std::string& greeting, std::string_view end, const std::string& answer) {
    const int client = accept(listener.Socket, nullptr, nullptr);
    try {
        TlsStream tls = TlsStream::ToClient(OwnCertificate, OwnKey);
        // Nothing is sent yet. The client opens the TLS handshake, so the greeting leaves with the
        // output taken in the loop below.
        tls.Say(greeting);
        char bytes[4096];
        std::string heard;
        for (ssize_t count; (count = recv(client, bytes, sizeof bytes, 0)) > 0;) {
            heard += tls.Hear({bytes, static_cast<std::size_t>(count)});
            // A question may arrive in pieces, so they are gathered until the end matches.
            // Clearing them afterwards keeps later bytes from being answered together with the old
            // ones.
            if (heard.ends_with(end)) {
                tls.Say(answer);
                heard.clear();
            }
            // Taken after each piece, even without a complete question, because the handshake's
            // own replies leave this way, too.
            const std::string output = tls.TakeOutput();
            send(client, output.data(), output.size(), MSG_NOSIGNAL);
        }
    } catch (const std::exception&) {
        // The client may refuse the certificate.
    }
    // Also reached after a refusal, so that the next call can accept the next client.
    close(client);
}

}  // namespace

TEST_F(WebRequests, TellWhatBecameOfThem) {
    const std::string site = Server->Address();
    // Status 0 stands for a request that got no complete reply, and its body is empty even if some
    // bytes came, as with cut=4. A reply of 404 or 500 counts as an error but keeps its body. 599
    // has no usual wording, so its error is the bare number.
    const struct {
        std::string Address;
        int Status;
        testing::Matcher<std::string> Error;
        std::string Body;
    } cases[] = {
        {site + "/hello.txt", 200, "", "0123456789"},
        {site + "/empty.txt", 200, "", ""},
        {site + "/none.txt", 404, "404 Not Found", "Not Found\n"},
        {site + "/hello.txt?status=500", 500, "500 Internal Server Error", "0123456789"},
        {site + "/hello.txt?status=599", 599, "599", "0123456789"},
        {site + "/hello.txt?cut=4", 0, "Transferred a partial file", ""},
        {site + "/hello.txt?status=0", 0, "Server returned nothing (no headers, no data)", ""},
        {site + "/x?redirect=/hello.txt", 200, "", "0123456789"},
        {site + "/x?redirect=file://" + Folder + "/secret.txt", 0, "Unsupported protocol", ""},
        {"http://127.0.0.1:1/", 0, EndsWith(" connect to server"), ""},  // "Couldn't" or "Could not", by libcurl's version
        {"ftp://127.0.0.1/", 0, "Unsupported protocol", ""},
        {"", 0, "URL using bad/illegal format or missing URL", ""},
    };
    for (const auto& one : cases) {
        const auto request = WebRequest::Get(one.Address);
        Spin(*request);
        EXPECT_EQ(request->Status(), one.Status) << one.Address;
        EXPECT_THAT(request->Error(), one.Error) << one.Address;
        EXPECT_EQ(*request->Bytes(), one.Body) << one.Address;
        EXPECT_EQ(request->Bytes(), request->Bytes()) << "the same bytes, not a copy";
        // Progress reaches 1 only with success: the reply with status 500 brings all ten bytes and
        // must still stay below 1.
        EXPECT_EQ(request->Progress() == 1, request->Error().empty()) << one.Address;
    }
}

TEST_F(WebRequests, SendValuesAsTheyAreHeld) {
    const auto get = Get("/hello.txt?type=text/a+b=c/d e\"#\xC3\xA9&x=50%");
    Spin(*get);
    EXPECT_EQ(get->Status(), 200) << "neither the space nor the # ends the address";

    // The pairs keep their order, and a name may come twice or have an empty value. The form sends
    // back what it was sent, so the text shows the encoding: "1 2&3=4" becomes "1+2%263%3D4".
    const auto post = WebRequest::Post(Server->Address() + "/form", {{"b", "1 2&3=4"}, {"a", "\xC3\xA9+/"}, {"b", ""}});
    Spin(*post);
    EXPECT_EQ(post->Text(), "b=1+2%263%3D4&a=%C3%A9%2B%2F&b=");

    const auto head = WebRequest::Head(Server->Address() + "/hello.txt");
    Spin(*head);
    EXPECT_EQ(head->Status(), 200);
    // A HEAD reply has no body, yet the request counts as complete.
    EXPECT_EQ(head->Progress(), 1);
    EXPECT_THAT(*head->Bytes(), IsEmpty());
}

// Requests to the publisher are signed together with its address. So even if a detour leads a request to another
// server, it has to name the original host.
TEST_F(WebRequests, NameTheSameServerAfterADetour) {
    const Listener here;
    // The key needs the port although the address leaves it out, since http implies 80.
    WebRequest::Detours = {{"play.example.org:80", "127.0.0.1:" + std::to_string(here.Port)}};
    const auto request = WebRequest::Get("http://play.example.org/hello.txt");
    const int client = accept(here.Socket, nullptr, nullptr);
    std::string heard(4096, '\0');
    // recv returns -1 on failure. Without the max, the cast would turn this into a huge size.
    heard.resize(static_cast<std::size_t>(std::max<ssize_t>(recv(client, heard.data(), heard.size(), 0), 0)));
    // 19 bytes of head and 5 of text. No length is named, so the close below ends the reply.
    send(client, "HTTP/1.0 200 OK\r\n\r\nhello", 24, 0);
    close(client);
    Spin(*request);
    EXPECT_EQ(request->Text(), "hello");
    EXPECT_THAT(heard, HasSubstr("\r\nHost: play.example.org\r\n"));
}

TEST_F(WebRequests, DecodeTextsByTheCharsetOfTheReply) {
    // Names of charsets may be quoted and in any case, and an unknown one leaves the bytes
    // unchanged. 0x93 becomes a quotation mark under ISO-8859-1, as in Windows-1252, where the
    // strict standard has a control character. In Shift JIS the same byte opens a pair, so alone
    // it becomes U+FFFD. The mark EF BB BF at the start of a UTF-8 text is dropped.
    const struct {
        std::string Path, Text;
    } cases[] = {
        {"/greeting.txt?type=text/plain;charset=GBK", "\xE4\xBD\xA0\xE5\xA5\xBD"},
        {"/greeting.txt?type=text/plain;%20Charset=%22gb2312%22", "\xE4\xBD\xA0\xE5\xA5\xBD"},
        {"/greeting.txt?type=text/plain;charset=unheard-of", "\xC4\xE3\xBA\xC3"},
        {"/rare.txt?type=text/plain;charset=gb2312", "\xE9\x95\x95"},  // GBK has this character, gb2312 hasn't
        {"/quote.txt?type=text/plain;charset=ISO-8859-1", "\xE2\x80\x9C"},
        {"/quote.txt?type=text/plain;charset=x-sjis", "\xEF\xBF\xBD"},
        {"/shift.txt?type=text/plain;charset=ISO-2022-CN-EXT", "\xEF\xBF\xBD"},  // a character set is chosen, but no character follows
        {"/hello.txt?type=text/plain", "0123456789"},
        {"/marked.txt", "text"},
    };
    for (const auto& one : cases) {
        const auto request = Get(one.Path);
        Spin(*request);
        EXPECT_EQ(request->Text(), one.Text) << one.Path;
    }
}

TEST_F(WebRequests, ReadPackagedAndDownloadedFilesOnly) {
    const std::string package = Folders::Packaged();
    // The server goes on serving the old folder. Downloads now lie in data/loaded, so
    // data/secret.txt is persistent but no download.
    Folders::SetPersistent(Folder + "/data");
    Folders::SetDownloadsName("loaded");
    Write("data/loaded/sub/picture.png", "picture");
    Write("data/secret.txt", "secret");
    // All of these name the same picture: as a plain path, with two or more slashes after file:,
    // inside the app's archive, and among the downloads.
    for (const std::string& address :
         {package + "/sub/picture.png", "file://" + package + "/sub/picture.png", "file:///" + package + "/sub/picture.png",
          "jar:file://" + Folders::Data() + "!/assets/sub/picture.png", "file:///" + Folders::Downloads() + "/sub/picture.png"}) {
        const auto request = WebRequest::Get(address);
        Spin(*request);
        EXPECT_EQ(*request->Bytes(), "picture") << address;
        EXPECT_EQ(request->Error(), "") << address;
    }
    const auto missing = WebRequest::Get(package + "/none.png");
    Spin(*missing);
    EXPECT_EQ(missing->Error(), "404 Not Found");
    // Comparing only the start of a path would let some of these through: "/../" climbs out of the
    // folder again, and package + "x" begins with the folder's name without lying in it.
    for (const std::string& address :
         {Folder + "/secret.txt", "file://" + Folder + "/secret.txt", package + "/../secret.txt", std::string("/etc/passwd"), package + "x",
          Folder + "/data/secret.txt", Folders::Downloads() + "/../secret.txt"}) {
        const auto request = WebRequest::Get(address);
        Spin(*request);
        EXPECT_THAT(request->Error(), Not(IsEmpty())) << address;
        EXPECT_THAT(*request->Bytes(), IsEmpty()) << address;
    }
}

// Uses frames of a fixed length, which share their clock with the server. In real time, a busy machine might see
// nothing but the end of each transfer.
TEST_F(WebRequests, ProgressGrowsAndNeverFalls) {
    // Counts on through both transfers, so that the shared time doesn't jump back when the second
    // begins.
    int frame = 0;
    PeerClock::Advance(0);
    for (const std::string& path : {"/hello.txt?rate=50", "/large.bin?rate=10000000"}) {
        const auto request = Get(path);
        // Holds 0 and then each new height, so more than 3 entries mean that at least three
        // different values above 0 were seen.
        std::vector<float> steps{0};
        while (!request->IsDone()) {
            ASSERT_TRUE(PeerClock::Advance(++frame * 0.02));
            const float progress = request->Progress();
            ASSERT_GE(progress, steps.back());
            if (progress > steps.back())
                steps.push_back(progress);
        }
        EXPECT_GT(steps.size(), 3u) << path;
        EXPECT_EQ(request->Progress(), 1) << path;
    }
}

TEST_F(WebRequests, StopOnlyWhenAborted) {
    const auto slow = Get("/hello.txt?delay=1000");
    const auto finished = Get("/hello.txt");
    Spin(*finished);
    finished->Abort();
    EXPECT_EQ(*finished->Bytes(), "0123456789") << "too late to abort";
    slow->Abort();
    EXPECT_TRUE(slow->IsDone());
    EXPECT_THAT(slow->Error(), HasSubstr("aborted"));
    EXPECT_EQ(slow->Status(), 0);

    Get("/once.txt");  // nobody holds it, and still the server hears it
    int status = 503;
    for (int tries = 0; tries < 100 && status == 503; ++tries) {
        const auto next = Get("/once.txt");
        Spin(*next);
        status = next->Status();
    }
    EXPECT_EQ(status, 404);
}

// Without a network, as in a tunnel, the system may look for a server's address for half a minute. Once the request to
// this server is aborted, other requests mustn't wait for the end of the search.
TEST_F(WebRequests, DoNotWaitForAServerThatNobodyLooksForAnyMore) {
    const auto lost = WebRequest::Get(std::string("http://") + FarServer::Name + "/hello.txt");
    // Aborting earlier could end the request before its look-up has started, and then nothing
    // would be blocked.
    while (!lost->HasBegun()) {
    }
    lost->Abort();
    const auto next = Get("/hello.txt");
    // Has to succeed while the look-up still hangs, since BeFound is called only further down.
    EXPECT_TRUE(next->Wait(5));
    EXPECT_EQ(next->Text(), "0123456789");

    // Lasts for the rest of the process, because the flag isn't reset: later look-ups of this name
    // return without waiting.
    FarServer::BeFound();  // the search may end later, while another request is under way
    Spin(*Get("/large.bin"));
}

TEST_F(WebRequests, WaitForTheirTurnWhenTheyAreMany) {
    std::vector<std::shared_ptr<WebRequest>> silent;
    // These ten take up all places for requests in turn and don't give them back by themselves.
    for (int i = 0; i < 10; ++i)
        silent.push_back(WebRequest::GetInTurn(Server->Address() + "/hello.txt?mute=0"));
    const auto next = WebRequest::GetInTurn(Server->Address() + "/hello.txt");
    const auto stopped = WebRequest::GetInTurn(Server->Address() + "/empty.txt");
    Spin(*Get("/large.bin"));  // only GetInTurn waits for its turn
    EXPECT_THAT(silent, Each(testing::Pointee(testing::Property(&WebRequest::HasBegun, true))));
    EXPECT_FALSE(next->HasBegun() || stopped->HasBegun());

    // Has to come before the next line. Otherwise the place that becomes free might go to this
    // request, and the server would be asked for /empty.txt after all.
    stopped->Abort();
    silent[3]->Abort();
    Spin(*next);
    EXPECT_EQ(*next->Bytes(), "0123456789");
    // Gives a request that was wrongly left in the queue time to reach the server before its list
    // is read.
    Spin(*Get("/quote.txt"));
    EXPECT_THAT(Server->Asked(), Not(testing::Contains("/empty.txt")));
}

TEST_F(WebRequests, CanBeHeldByAStaticUntilTheProgramHasEnded) {
    const auto run = [this] {
        // Statics are destroyed in reverse order. The one declared first therefore still holds its
        // request when the destructor of atExit aborts it.
        static struct {
            std::shared_ptr<WebRequest> Request;
        } before;
        static const struct AtExit {
            ~AtExit() { before.Request->Abort(); }
        } atExit;
        // At this rate the transfer of 3,000,000 bytes is still under way when the program exits.
        before.Request = Get("/large.bin?rate=1000");
        std::exit(0);
    };
    // Runs the lambda in a child process, so that std::exit doesn't end the tests themselves.
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST_F(WebRequests, UnpackWhatAServerKeepsCompressed) {
    std::string packed(100, '\0');
    z_stream z{};
    // 15 is the largest window, and adding 16 makes zlib write a gzip header and trailer instead
    // of its own.
    deflateInit2(&z, 9, Z_DEFLATED, 15 + 16, 9, Z_DEFAULT_STRATEGY);
    const std::string text(5000, 'x');
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    z.avail_in = static_cast<uInt>(text.size());
    z.next_out = reinterpret_cast<Bytef*>(packed.data());
    z.avail_out = static_cast<uInt>(packed.size());
    // Z_STREAM_END also proves that the 100 bytes were enough. With too little room, deflate would
    // return another value.
    ASSERT_EQ(deflate(&z, Z_FINISH), Z_STREAM_END);
    packed.resize(z.total_out);
    deflateEnd(&z);
    Write("site/packed", packed);
    // The server sends the same packed bytes twice but names the encoding only once. Without that
    // name they must arrive unchanged.
    const auto unpacked = Get("/packed?encoding=gzip"), asItIs = Get("/packed");
    Spin(*unpacked);
    Spin(*asItIs);
    EXPECT_EQ(*unpacked->Bytes(), text);
    EXPECT_EQ(*asItIs->Bytes(), packed);
}

// With frames of a fixed length, Transfers::Settle also forgets transfers that have ended. In real time, it is never called, and
// their memory has to be freed all the same.
TEST_F(WebRequests, GiveTheirMemoryBackWhenNobodyHoldsThem) {
    for (const std::string& address : {Server->Address() + "/large.bin", Folders::Packaged() + "/sub/picture.png"}) {
        auto request = WebRequest::Get(address);
        Spin(*request);
        // A weak pointer doesn't keep the bytes alive. It expires when the last holder, in the
        // request or the transfer, lets go.
        const std::weak_ptr<const std::string> bytes = request->Bytes();
        EXPECT_FALSE(bytes.lock()->empty());
        request.reset();
        // Waits up to 1000 times 10 ms, which is 10 seconds.
        for (int tries = 0; tries < 1000 && !bytes.expired(); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));  // the transfer thread may still hold the transfer
        EXPECT_TRUE(bytes.expired()) << address;
    }
}

TEST_F(WebRequests, NameTheirAccountOnlyToServersThatAskForIt) {
    Listener listener;
    std::vector<std::string> heard;
    std::jthread server([&] {
        // Both answers close the connection, so the client has to connect again for its second
        // try, and each accept hears one question.
        for (const std::string answer : {"401 Unauthorized\r\nWWW-Authenticate: Basic realm=\"x\"", "200 OK"}) {
            const int client = accept(listener.Socket, nullptr, nullptr);
            char question[4096];
            heard.emplace_back(question, recv(client, question, sizeof question, 0));
            const std::string reply = "HTTP/1.1 " + answer + "\r\nContent-Length: 4\r\nConnection: close\r\n\r\ntext";
            send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
            close(client);
        }
    });
    const auto request = WebRequest::Get("http://127.0.0.1:" + std::to_string(listener.Port), {"ann", "dew"});
    Spin(*request);
    EXPECT_EQ(request->Text(), "text");
    // The thread writes to heard, so it has to be finished before the test reads it.
    server.join();
    EXPECT_THAT(heard[0], Not(HasSubstr("Authorization")));
    EXPECT_THAT(heard[1], HasSubstr("Authorization: Basic YW5uOmRldw=="));
}

TEST_F(WebRequests, TrustACertificateThatTheDeviceProfileNames) {
    Listener listener;
    // The first client doesn't trust the certificate yet, and hangs up.
    std::jthread server([&] {
        // The three calls serve the three requests below in the same order: refused, trusted, and
        // FTP over TLS. Another request in between would get the wrong conversation.
        SayOverTls(listener, "", "\r\n\r\n", "HTTP/1.1 200 OK\r\nContent-Length: 4\r\nConnection: close\r\n\r\ntext");
        SayOverTls(listener, "", "\r\n\r\n", "HTTP/1.1 200 OK\r\nContent-Length: 4\r\nConnection: close\r\n\r\ntext");
        // In FTP the server speaks first, hence the greeting. The line that refuses the user
        // becomes the error of the request.
        SayOverTls(listener, "220 Welcome\r\n", "USER ann\r\n", "530 We are closed\r\n");
    });
    const std::string host = "127.0.0.1:" + std::to_string(listener.Port);
    const auto strange = WebRequest::Get("https://" + host);
    Spin(*strange);
    EXPECT_THAT(strange->Error(), HasSubstr("certificate"));
    Write("certificate", OwnCertificate);
    // Changes a copy of the current profile, so that its other settings stay as they are.
    DeviceProfile phone = Device::Profile();
    phone.TrustedCertificate = Folder + "/certificate";
    Device::SetProfile(phone);
    const auto trusted = WebRequest::Get("https://" + host);
    Spin(*trusted);
    EXPECT_EQ(trusted->Error(), "");
    EXPECT_EQ(trusted->Text(), "text");
    const auto file = WebRequest::Get("ftps://" + host + "/a.txt", {"ann", "dew"});
    Spin(*file);
    EXPECT_EQ(file->Error(), "530 We are closed");
}

TEST_F(WebRequests, FetchFilesFromFtpServersOfAnyKind) {
    // Without IPv6 the file is missing or empty, and peek returns EOF in both cases.
    if (std::ifstream addresses("/proc/net/if_inet6"); addresses.peek() == EOF)
        GTEST_SKIP() << "This machine has only short addresses.";
    const Listener talk(AF_INET6), files(AF_INET6);
    std::jthread server([&] {
        const int client = accept(talk.Socket, nullptr, nullptr);
        const auto say = [&](const std::string& text) { send(client, text.data(), text.size(), MSG_NOSIGNAL); };
        // One greeting over several lines: "220-" opens it, the inner " 220" begins with a space
        // and so doesn't end it, and the last line arrives in two pieces.
        say("220-Welcome\r\n 220 files are here\r\n220");
        say(" Ready\r\n");
        std::string heard;
        char bytes[1000];
        for (ssize_t count; (count = recv(client, bytes, sizeof bytes, 0)) > 0;) {
            heard.append(bytes, static_cast<std::size_t>(count));
            if (!heard.ends_with("\r\n"))
                continue;
            // This answer names only a port. The client has to use the address it is already
            // connected to, which is the only way that also suits IPv6 here.
            if (heard.starts_with("EPSV"))
                say("229 Come to (|||" + std::to_string(files.Port) + "|)\r\n");
            else if (heard == "RETR sub/a b.txt\r\n") {
                // The confirmation arrives before the file does, so the client must not take it
                // for the end of the transfer.
                say("150 Wait\r\n226 That was it\r\n");
                const int file = accept(files.Socket, nullptr, nullptr);
                send(file, "text", 4, MSG_NOSIGNAL);
                close(file);
            } else
                say("200 All right\r\n");
            // Each command is answered once. Without this, the next one would be appended to the
            // old and no longer match.
            heard.clear();
        }
        close(client);
    });
    const auto request = WebRequest::Get("ftp://[::1]:" + std::to_string(talk.Port) + "/sub/a%20b.txt", {});
    Spin(*request);
    EXPECT_EQ(request->Error(), "");
    EXPECT_EQ(request->Text(), "text");
}

// An FTPS server also sends files over TLS. Some servers only confirm a file once the client, too, has ended TLS on
// the file's connection.
TEST_F(WebRequests, FetchFilesFromSafeFtpServers) {
    Write("certificate", OwnCertificate);
    DeviceProfile phone = Device::Profile();
    phone.TrustedCertificate = Folder + "/certificate";
    Device::SetProfile(phone);
    const Listener talk, files;
    std::jthread server([&] {
        const int client = accept(talk.Socket, nullptr, nullptr);
        TlsStream tls = TlsStream::ToClient(OwnCertificate, OwnKey);
        // Returns nothing when the connection has ended or failed, but an empty text when the
        // bytes were only part of the handshake. The loop below goes on with the latter without
        // answering it.
        const auto hear = [](int from, TlsStream& with) {
            char bytes[4096];
            const ssize_t count = recv(from, bytes, sizeof bytes, 0);
            return count > 0 ? std::optional(with.Hear({bytes, static_cast<std::size_t>(count)})) : std::nullopt;
        };
        const auto send = [](int to, TlsStream& with) {
            const std::string output = with.TakeOutput();
            ::send(to, output.data(), output.size(), MSG_NOSIGNAL);
        };
        tls.Say("220 Welcome\r\n");
        while (const std::optional<std::string> heard = hear(client, tls)) {
            if (heard->starts_with("PASV"))
                tls.Say("227 Come to 127,0,0,1," + std::to_string(files.Port / 256) + "," + std::to_string(files.Port % 256) + "\r\n");
            else if (heard->starts_with("RETR")) {
                tls.Say("150 Wait\r\n");
                // Sent here because the end of the loop is only reached after the file, and the
                // client should hear of the transfer first.
                send(client, tls);
                const int file = accept(files.Socket, nullptr, nullptr);
                TlsStream second = tls.Beside();
                // Ends when the handshake is complete or the client is gone. Output left from the
                // last step goes out together with the text.
                while (!second.IsReady() && hear(file, second))
                    send(file, second);
                second.Say("text");
                second.SayGoodbye();
                send(file, second);
                const timeval patience{20, 0};
                // Makes recv fail with EAGAIN after 20 seconds of silence, which the answer below
                // reports as 426. Without it, a client that keeps the connection open would block
                // the test.
                setsockopt(file, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
                while (hear(file, second)) {
                }
                tls.Say(errno == EAGAIN ? "426 You have left without a goodbye\r\n" : "226 That was it\r\n");
                close(file);
            } else if (!heard->empty())
                tls.Say("200 All right\r\n");
            send(client, tls);
        }
        close(client);
    });
    const auto request = WebRequest::Get("ftps://127.0.0.1:" + std::to_string(talk.Port) + "/a.txt", {});
    Spin(*request);
    EXPECT_EQ(request->Error(), "");
    EXPECT_EQ(request->Text(), "text");
}

TEST_F(WebRequests, RefuseAnFtpServerThatTalksWithoutEndBesideItsFile) {
    const Listener talk, files;
    std::jthread server([&] {
        const int client = accept(talk.Socket, nullptr, nullptr);
        const std::string ready =
            "220 Come to 127,0,0,1," + std::to_string(files.Port / 256) + "," + std::to_string(files.Port % 256) + "\r\n";
        std::string heard(1000, '\0');
        // Sends the line once as the greeting and then once for each command, so the client finds
        // an address for the file whichever way it asks.
        do
            send(client, ready.data(), ready.size(), MSG_NOSIGNAL);
        while (recv(client, heard.data(), heard.size(), 0) > 0 && !heard.starts_with("RETR"));
        // A megabyte without a line end, sent again and again, so the answer never becomes
        // complete. Nobody accepts the file's connection; the system completes it from the
        // listening queue, and it brings no bytes.
        const std::string flood = "150 Wait\r\n" + std::string(1 << 20, 'x');
        // Ends when the client hangs up. MSG_NOSIGNAL makes send return -1 then, instead of ending
        // the process by SIGPIPE.
        while (send(client, flood.data(), flood.size(), MSG_NOSIGNAL) > 0) {
        }
        close(client);
    });
    const auto request = WebRequest::Get("ftp://127.0.0.1:" + std::to_string(talk.Port) + "/a.txt", {});
    Spin(*request);
    EXPECT_EQ(request->Error(), "The server's answer is too long");
}

TEST_F(WebRequests, RefuseAReplyThatNeverEnds) {
    Listener listener;
    std::int64_t sent = 0;
    std::jthread server([&] {
        const int client = accept(listener.Socket, nullptr, nullptr);
        // Without a length, only the end of the connection would complete this reply, and the
        // server doesn't close it by itself.
        const std::string head = "HTTP/1.1 200 OK\r\n\r\n", part(1 << 20, 'x');
        send(client, head.data(), head.size(), MSG_NOSIGNAL);
        for (ssize_t count = 0; count >= 0; sent += count)
            count = send(client, part.data(), part.size(), MSG_NOSIGNAL);
        close(client);
    });
    const auto request = WebRequest::Get("http://127.0.0.1:" + std::to_string(listener.Port));
    Spin(*request);
    EXPECT_EQ(request->Error(), "The reply is too large");
    // Waits for the last change to sent. It also shows that the client has closed the connection,
    // since the loop ends only when send fails.
    server.join();
    // Counts what the system has accepted, including bytes the client didn't read, so the bound
    // also leaves room for the buffers of the sockets.
    EXPECT_LT(sent, 200'000'000);
}
