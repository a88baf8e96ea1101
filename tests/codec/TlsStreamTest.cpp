#include "engine/codec/TlsStream.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "tests/codec/OwnCertificate.h"

#include <gmock/gmock.h>

#include <algorithm>

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

std::string TrustedFile() {
    const std::string file = Folders::Persistent() + "/certificate";
    Files::Write(file, OwnCertificate);
    return file;
}

// Two sides of a connection, and what each has received. Run passes data between them, in pieces of the given size, until neither has
// more to send.
struct Talk {
    TlsStream& Client;
    TlsStream& Server;
    std::string AtClient, AtServer;

    void Run(std::size_t piece = 16'000) {
        while (Pass(Client, Server, AtServer, piece) + Pass(Server, Client, AtClient, piece) > 0) {
        }
    }
    static std::size_t Pass(TlsStream& from, TlsStream& to, std::string& heard, std::size_t piece) {
        const std::string bytes = from.TakeOutput();
        for (std::size_t at = 0; at < bytes.size(); at += piece)
            heard += to.Hear(std::string_view(bytes).substr(at, piece));
        return bytes.size();
    }
};

}  // namespace

TEST(TlsStream, CarriesWhatBothSidesSay) {
    const std::string large(1'000'000, 'x');
    for (const std::size_t piece : {1, 16'000}) {
        TlsStream client = TlsStream::ToServer("localhost", TrustedFile()), server = TlsStream::ToClient(OwnCertificate, OwnKey);
        client.Say("too early, so it waits");
        EXPECT_FALSE(client.IsReady());
        Talk talk{client, server, "", ""};
        talk.Run(piece);
        EXPECT_TRUE(client.IsReady());
        server.Say(large);
        EXPECT_THAT(server.TakeOutput(), Not(HasSubstr("xxxx")));
        server.Say(large);
        client.Say("");
        client.SayGoodbye();
        EXPECT_EQ(talk.AtServer, "too early, so it waits");

        TlsStream second = client.Beside(), secondServer = server.Beside();
        Talk beside{second, secondServer, "", ""};
        secondServer.Say(large);
        beside.Run(piece);
        EXPECT_TRUE(beside.AtClient == large);
    }
}

TEST(TlsStream, TrustsNobodyElse) {
    const std::string file = TrustedFile();
    const struct {
        std::string Host, File, Error;
    } cases[] = {
        {"127.0.0.1", "", "self-signed certificate"},
        {"127.0.0.2", file, "IP address mismatch"},
        {"localhost.example", file, "hostname mismatch"},
        {"127.0.0.1", "", "self-signed certificate"},
    };
    for (const auto& one : cases) {
        TlsStream client = TlsStream::ToServer(one.Host, one.File), server = TlsStream::ToClient(OwnCertificate, OwnKey);
        Talk talk{client, server, "", ""};
        EXPECT_THAT([&] { talk.Run(); }, ThrowsMessage<std::runtime_error>(HasSubstr(one.Error))) << one.Host;
    }
    EXPECT_THAT([&] { TlsStream::ToServer("localhost", file + "x"); }, ThrowsMessage<std::runtime_error>(HasSubstr(file + "x")));
    EXPECT_THROW(TlsStream::ToServer("localhost", file).Hear("220 Welcome\r\n"), std::runtime_error);
    EXPECT_THROW(TlsStream::ToClient(OwnCertificate, OwnCertificate), std::runtime_error);
}
