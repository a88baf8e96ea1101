#pragma once

#include <cstdint>

// The program's share of the machine's processors.
namespace Processor {

// The CPU time of this thread so far in nanoseconds, system calls included.
std::int64_t ThreadCpuTime();

// Gives this thread, and all threads that it starts, a higher priority than other programs. Where the system doesn't
// allow it, nothing changes.
void PreferThisThread();

}  // namespace Processor
