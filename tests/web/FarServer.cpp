#include "tests/web/FarServer.h"

#include <atomic>
#include <dlfcn.h>
#include <netdb.h>
#include <string_view>

namespace {

std::atomic<bool> s_IsFound = false;

}  // namespace

void FarServer::BeFound() {
    s_IsFound = true;
    s_IsFound.notify_all();
}

// Replaces the system's getaddrinfo. If FarServer::Name is to be resolved, waits for BeFound and returns two addresses of this machine.
// Everything else goes to the system's function at once.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** found) {
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!host || std::string_view(host) != FarServer::Name || hints->ai_flags & AI_NUMERICHOST)
        return system(host, port, hints, found);
    s_IsFound.wait(false);
    addrinfo* second = nullptr;
    const int result = system("127.0.0.2", port, hints, found) + system("127.0.0.1", port, hints, &second);
    if (result == 0)  // it isn't when only IPv6 is wanted
        (*found)->ai_next = second;
    return result;
}
