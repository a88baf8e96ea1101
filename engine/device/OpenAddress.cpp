#include "engine/device/OpenAddress.h"

#include "engine/base/Text.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <cstring>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace {

std::vector<std::string> s_Opened;
bool s_IsBrowserAvailable = false;
std::map<std::string, std::string> s_Detours;

// The address is one argument of a program that is started directly, so no shell interprets it.
void StartBrowser(std::string address) {
    static std::vector<pid_t> started;
    std::erase_if(started, [](pid_t process) { return ::waitpid(process, nullptr, WNOHANG) != 0; });

    for (const auto& [from, to] : s_Detours)
        address = Replace(address, "://" + from + "/", "://" + to + "/");
    std::string program = "xdg-open";
    char* arguments[] = {program.data(), address.data(), nullptr};
    pid_t process = 0;
    if (const int error = ::posix_spawnp(&process, program.c_str(), nullptr, nullptr, arguments, environ))
        Log::Warning(std::string("No browser could be started: ") + std::strerror(error));
    else
        started.push_back(process);
}

}  // namespace

bool IsWebAddress(std::string_view address) {
    const auto scheme = address.substr(0, address.find("://"));
    return (EqualsIgnoringCase(scheme, "http") || EqualsIgnoringCase(scheme, "https")) && scheme.size() + 3 < address.size() &&
           std::none_of(address.begin(), address.end(), [](unsigned char c) { return c < ' ' || c == 0x7F; });
}

bool OpenAddress(std::string_view address) {
    if (!IsWebAddress(address)) {
        Log::Warning("Only http and https addresses are opened in the browser");  // doesn't name it, as it may hold a secret
        return false;
    }
    s_Opened.emplace_back(address);
    if (s_IsBrowserAvailable)
        StartBrowser(s_Opened.back());
    return true;
}

const std::vector<std::string>& OpenedAddresses() { return s_Opened; }

void SetBrowserAvailable(bool available) { s_IsBrowserAvailable = available; }
void SetBrowserDetours(std::map<std::string, std::string> detours) { s_Detours = std::move(detours); }
