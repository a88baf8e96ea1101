#pragma once

#include <cstdlib>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

// Listens on a free port of this machine, so that a test can play the server.
struct Listener {
    const int Socket;
    int Port;

    explicit Listener(int family = AF_INET) : Socket(socket(family, SOCK_STREAM, 0)) {
        sockaddr_in6 address{};  // also holds a sockaddr_in, which has its port in the same place
        address.sin6_family = static_cast<sa_family_t>(family);
        if (family == AF_INET)
            reinterpret_cast<sockaddr_in&>(address).sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        else
            address.sin6_addr = in6addr_loopback;
        socklen_t size = family == AF_INET ? sizeof(sockaddr_in) : sizeof address;
        if (bind(Socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(Socket, 1) != 0)
            std::abort();
        getsockname(Socket, reinterpret_cast<sockaddr*>(&address), &size);
        Port = ntohs(address.sin6_port);
    }
    ~Listener() { close(Socket); }
    Listener(const Listener&) = delete;
};
