#pragma once

#include <cstdint>

// What the program takes of the machine's processors.
namespace Processor {

// How many nanoseconds this thread has computed so far, in the system as well as in the program.
std::int64_t ThreadCpuTime();

// This thread, and all that it starts, comes before those of other programs. Where the system doesn't allow it, nothing changes.
void PreferThisThread();

}  // namespace Processor
