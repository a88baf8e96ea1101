#include "engine/script/TableOrder.h"

#include <atomic>
#include <cstdarg>
#include <cstring>

#include <dlfcn.h>
#include <lua.hpp>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

bool s_IsTheSame = false;
thread_local bool s_IsMakingState = false;

using SystemCall = long (*)(long, ...);
std::atomic<SystemCall> s_SystemCall = nullptr;

}  // namespace

void TableOrder::KeepTheSame() { s_IsTheSame = true; }

lua_State* TableOrder::MakeState() {
    s_IsMakingState = s_IsTheSame;
    lua_State* const state = luaL_newstate();
    s_IsMakingState = false;
    return state;
}

// A new state asks the system for random bytes and orders tables by them; there is no setting for it. It asks through this
// function, which takes the place of the C library's. All other calls go on to that one.
extern "C" long syscall(long number, ...) noexcept {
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
