#pragma once

#include <cstdlib>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

// A port of this machine behind which a test is the server.
struct Listener {
    int Socket = socket(AF_INET, SOCK_STREAM, 0);
    int Port;

    Listener() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        if (bind(Socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(Socket, 1) != 0)
            std::abort();
        getsockname(Socket, reinterpret_cast<sockaddr*>(&address), &size);
        Port = ntohs(address.sin_port);
    }
    ~Listener() { close(Socket); }
    Listener(const Listener&) = delete;
};
