/*
 * Reads the command line, sets up the state that the protocols share, opens the ports and enters
 * the server's loop, which doesn't return. Site, World and FileStore hold this state, and each new
 * connection is made with the one that it serves. Conditions between options are checked once all
 * are read, so --key may come after --game. The ports are printed only when they all listen, so a
 * caller can wait for that line and then connect. An exception on the way ends the program with a
 * message and status 2.
 */
#include "engine/base/Files.h"
#include "tools/omni-server/Certificate.h"
#include "tools/omni-server/Ftp.h"
#include "tools/omni-server/Game.h"
#include "tools/omni-server/Http.h"
#include "tools/omni-server/Server.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <optional>
#include <string>

namespace {

void PrintHelp() {
    // The text is a printf format: its three %s take the help of Manner, of Rules and of the peers
    // in this order, and a percent sign added to it would have to be doubled.
    std::printf(
        "omni-server [--http PORT]... [--game PORT --key KEY [--keep FILE] [--date T]]\n"
        "            [--ftp PORT --store FOLDER [--login NAME:PASSWORD] [--certificate FILE]] [--rules FILE] [PATH=]FOLDER...\n"
        "\n"
        "The client's peers on this machine. Serves the files of the folders over HTTP; the first folder that has a\n"
        "file gives it, and meadow/assets=FOLDER only those below /meadow/assets/. What is posted comes back as it was\n"
        "sent. Without --http, or with port 0, a free port is chosen. The first line of output names the ports:\n"
        "http=PORT. Requests are logged on standard error.\n"
        "\n"
        "With --game it is the login server and the game server, too, on a port of its own: game=PORT. The key is the one\n"
        "that the game's ClientConfig has as TransportKey. In a server_list.json, {game} stands for its address, and a patch_url is\n"
        "left out where it has the group's packs itself. It makes the accounts and roles that it is asked for, and forgets them at\n"
        "its end, unless --keep names a file for them, which several servers may share. Calls of scripts come back as they were\n"
        "sent. Its calendar begins at the date T, such as 2024-03-09T15:07:42, or now.\n"
        "\n"
        "With --ftp it keeps files in the folder --store, and gives them back: ftp=PORT. Everybody may log in, or only the one of\n"
        "--login. Clients may use TLS; the certificate that they have to trust is written to the file --certificate, and is\n"
        "another one each time. A device profile names it as TrustedCertificate.\n"
        "\n"
        "Under /accounts it stands in for a phone's platform: omni --accounts http://127.0.0.1:PORT/accounts\n"
        "\n"
        "For an edition with a publisher's accounts and store it is that publisher, too: http://127.0.0.1:PORT is then the\n"
        "AccountServiceBaseUrl of extra.json. He checks every signature, and forgets his accounts at the end. What he writes to\n"
        "an e-mail address is under /mail/ADDRESS.\n"
        "\n"
        "A reply can be slow or fail. An address can ask for it (/hello.txt?delay=0.5&status=503), with these words:\n"
        "\n"
        "%s"
        "\n"
        "So can a line of the rules file: a path, in which * stands for any text, and such words. The first line that\n"
        "fits counts; with times=NUMBER it only holds for so many requests. A line for the path game holds for a whole\n"
        "connection to the game server: delay, rate and mute for all that it says, cut for the bytes of both sides.\n"
        "\n"
        "%s"
        "\n"
        "The platform's accounts, the publisher, each message of the game and each command of FTP have their own lines:\n"
        "\n"
        "%s",
        Manner::Help, Rules::Help, Manner::PeerHelp);
}

int PortNumber(const char* text) {
    char* end = nullptr;
    const long port = std::strtol(text, &end, 10);
    // Refuses text without digits and text with something after them, such as "80x". A number too
    // large for long comes back as the largest long, which the range check catches. 0 passes and
    // stands for a free port.
    if (end == text || *end || port < 0 || port > 65535)
        throw std::runtime_error(std::string("not a port: ") + text);
    return int(port);
}

Site::Folder ServedFolder(const std::string& argument) {
    // Tried as a whole first, so a folder with an equals sign in its own name can still be served.
    if (std::filesystem::is_directory(argument))
        return {"", argument};
    // "meadow/assets=data" gives "/meadow/assets" and "data". Without an equals sign, both
    // positions are cut to the length of the argument: substr then returns an empty folder instead
    // of throwing, and the message below names the whole argument.
    const size_t equals = std::min(argument.find('='), argument.size());
    const std::string folder = argument.substr(std::min(equals + 1, argument.size()));
    if (!std::filesystem::is_directory(folder))
        throw std::runtime_error("there is no folder " + (folder.empty() ? argument : folder));
    return {"/" + argument.substr(0, equals), folder};
}

}  // namespace

int main(int count, char** arguments) try {
    // Lives as long as the program: connections refer to it.
    Site site;
    // Declared after site, whose parts it gets, and, like store, before server. Locals are
    // destroyed in reverse order, so if an exception leaves the loop, the connections go before
    // the state that they use.
    World world(site.Accounts, site.Exceptions);
    FileStore store{.Orders = site.Exceptions};
    std::vector<int> httpPorts;
    std::optional<int> gamePort, ftpPort;
    std::string certificate;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        // Moves i on, so that the loop doesn't read the value as an option. It may be called only
        // once for each option, and takes the next argument as it is, even if that begins with
        // dashes.
        const auto value = [&] {
            if (++i == count)
                throw std::runtime_error(argument + " needs a value");
            return arguments[i];
        };
        if (argument == "--help")
            return PrintHelp(), 0;
        // Each --http adds a port, while a repeated --game, --key, --ftp, --store, --login or
        // --certificate replaces the value before.
        if (argument == "--http")
            httpPorts.push_back(PortNumber(value()));
        else if (argument == "--game")
            gamePort = PortNumber(value());
        else if (argument == "--key")
            world.Key = value();
        else if (argument == "--keep")
            world.KeepIn(value());
        else if (argument == "--date")
            world.StartAt(value());
        else if (argument == "--ftp")
            ftpPort = PortNumber(value());
        else if (argument == "--store")
            store.Folder = value();
        else if (argument == "--login")
            store.Login = value();
        else if (argument == "--certificate")
            certificate = value();
        else if (argument == "--rules")
            site.Exceptions.Read(value());
        else if (argument.rfind("--", 0) == 0)
            throw std::runtime_error("unknown option " + argument + " (see --help)");
        else
            site.Folders.push_back(ServedFolder(argument));
    }
    // Tests whether --game was given, not its number: port 0 needs a key, too.
    if (gamePort && world.Key.empty())
        throw std::runtime_error("--game needs a --key");
    if (ftpPort && !Files::FolderExists(store.Folder))
        throw std::runtime_error(store.Folder.empty() ? "--ftp needs a --store" : "there is no folder " + store.Folder);
    if (httpPorts.empty())
        httpPorts.push_back(0);
    // Connection::Flush passes MSG_NOSIGNAL to send, but sendfile has no such flag: a client that
    // leaves in the middle of a file would end the whole program. With the signal ignored, the
    // call fails and only that connection breaks.
    std::signal(SIGPIPE, SIG_IGN);

    // A further protocol is a class derived from Connection and a line here.
    Server server;
    std::string ports;
    // Returns the port really taken, which differs from the one asked for if that was 0. The calls
    // below set the order of the line, such as "http=40001 game=40002 ftp=40003".
    const auto listen = [&](const char* name, int port, const Server::Protocol& protocol) {
        port = server.Listen(port, protocol);
        ports += (ports.empty() ? "" : " ") + std::string(name) + "=" + std::to_string(port);
        return port;
    };
    for (const int port : httpPorts)
        listen("http", port, [&] { return std::make_unique<HttpConnection>(site); });
    if (gamePort) {
        // Runs for each client that is accepted, so the rule for "game" is looked up anew each
        // time. The server keeps a copy of this function beyond the block; what it refers to,
        // world and site, lives on in main.
        const auto speak = [&] { return std::make_unique<GameConnection>(world, site.Exceptions.Find("game")); };
        // The address is known only once the port is taken. The HTTP ports listen already, but no
        // request is read before Run, so none can find it unset.
        site.GameServer = "127.0.0.1:" + std::to_string(listen("game", *gamePort, speak));
    }

    if (ftpPort) {
        const Certificate own = Certificate::Make();
        // Has to be there before the first FTP client is served. Of the pair, only the
        // certificate's text is written to a file below, not the key.
        store.Tls.emplace(TlsStream::ToClient(own.Text, own.Key));
        listen("ftp", *ftpPort, [&] { return std::make_unique<FtpConnection>(store); });
        if (!certificate.empty())  // after listen, which throws if another server has the port: this may be that server's file
            Files::Write(certificate, own.Text);
    }

    std::puts(ports.c_str());
    // Output to a pipe is held in a buffer, and Run doesn't return to empty it: without this, a
    // caller that waits for the ports would wait forever.
    std::fflush(stdout);
    server.Run();
} catch (const std::exception& error) {
    std::fprintf(stderr, "omni-server: %s\n", error.what());
    return 2;
}
