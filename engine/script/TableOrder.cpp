#include "engine/script/TableOrder.h"

#include <atomic>
#include <cstdarg>
#include <cstring>
#include <fstream>
#include <string>
#include <vector>

#include <dlfcn.h>
#include <lua.hpp>
#include <sys/personality.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

bool s_IsTheSame = false;
thread_local bool s_IsMakingState = false;

using SystemCall = long (*)(long, ...);
std::atomic<SystemCall> s_SystemCall = nullptr;

}  // namespace

void TableOrder::KeepAddresses() {
    const int present = ::personality(0xffffffff);
    if (present == -1 || (present & ADDR_NO_RANDOMIZE) || ::personality(present | ADDR_NO_RANDOMIZE) == -1)
        return;
    std::ifstream commandLine("/proc/self/cmdline");
    std::vector<std::string> arguments;
    for (std::string argument; std::getline(commandLine, argument, '\0');)
        arguments.push_back(argument);
    std::vector<char*> pointers;
    for (std::string& argument : arguments)
        pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    ::execv("/proc/self/exe", pointers.data());  // returns only when it fails
}

void TableOrder::KeepTheSame() { s_IsTheSame = true; }

lua_State* TableOrder::MakeState() {
    s_IsMakingState = s_IsTheSame;
    lua_State* const state = luaL_newstate();
    s_IsMakingState = false;
    return state;
}

// Replaces the function `syscall` of the C library. LuaJIT calls it for a new state, to get random bytes for its hashes, and has
// no setting for that: after KeepTheSame, MakeState always gives it the same bytes. All other calls are passed on. As
// most have fewer than six arguments, the last one may be something else on the caller's stack: the address sanitizer mustn't
// mind that it is read.
extern "C" __attribute__((no_sanitize("address"))) long syscall(long number, ...) noexcept {
    va_list list;
    va_start(list, number);
    long arguments[6];
    for (long& argument : arguments)
        argument = va_arg(list, long);
    va_end(list);
    if (number == SYS_getrandom && s_IsMakingState) {
        std::memset(reinterpret_cast<void*>(arguments[0]), 1, static_cast<std::size_t>(arguments[1]));
        return arguments[1];
    }
    SystemCall call = s_SystemCall;
    if (!call)
        s_SystemCall = call = reinterpret_cast<SystemCall>(dlsym(RTLD_NEXT, "syscall"));
    return call(number, arguments[0], arguments[1], arguments[2], arguments[3], arguments[4], arguments[5]);
}
