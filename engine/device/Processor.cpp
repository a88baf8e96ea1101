/*
 * Reads the calling thread's processor time and raises its priority through the system.
 */
#include "engine/device/Processor.h"

#include <cerrno>
#include <ctime>
#include <sys/resource.h>
#include <system_error>

std::int64_t Processor::ThreadCpuTime() {
    timespec time;
    if (clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time) != 0)
        throw std::system_error(errno, std::generic_category(), "The time of this thread can't be read");
    return time.tv_sec * std::int64_t(1'000'000'000) + time.tv_nsec;
}

void Processor::PreferThisThread() {
    // Nice values run backwards: the lowest number gets the most processor time.
    constexpr int highest = -20;
    setpriority(PRIO_PROCESS, 0, highest);
}
