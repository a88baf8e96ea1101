#include "engine/base/Stack.h"

#include <sys/resource.h>

#include <algorithm>
#include <cstdint>
#include <stdexcept>

bool HasStack() {
    static const std::uintptr_t top = reinterpret_cast<std::uintptr_t>(__builtin_frame_address(0));
    static const std::uintptr_t room = [] {
        // HasStack only allows a third of this. The rest is for calls that don't ask it: a script's function may call itself
        // through `table.sort`, for example, until Lua's own stack is full.
        constexpr rlim_t Wanted = 96u << 20;
        rlimit limit{};
        getrlimit(RLIMIT_STACK, &limit);
        limit.rlim_cur = std::max(limit.rlim_cur, std::min(limit.rlim_max, Wanted));
        setrlimit(RLIMIT_STACK, &limit);
        return std::min(limit.rlim_cur, Wanted) / 3;
    }();
    const std::uintptr_t here = reinterpret_cast<std::uintptr_t>(__builtin_frame_address(0));
    return top <= here || top - here <= room;
}

void RequireStack() {
    if (!HasStack())
        throw std::length_error("stack overflow: functions call each other without end");
}
