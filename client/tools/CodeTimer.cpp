#include "client/tools/CodeTimer.h"

#include "engine/base/Format.h"
#include "engine/device/Processor.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <cstdint>

std::vector<CodeTimer::Watch>& CodeTimer::Watches() {
    static std::vector<Watch> watches = [] {
        Processor::PreferThisThread();
        return std::vector<Watch>();
    }();
    return watches;
}

void CodeTimer::Time(std::string_view name, int iterations, const ActionDelegate& action) {
    Watches();
    if (name.empty() || !action)
        return;
    Log::Info(name);
    // Real time, also while frames have a fixed length.
    const auto start = std::chrono::steady_clock::now();
    const std::int64_t computedBefore = Processor::ThreadCpuTime();
    for (int i = 0; i < iterations; ++i)
        action();
    const std::int64_t computed = Processor::ThreadCpuTime() - computedBefore;
    const std::int64_t passed = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start).count();

    const auto each = [iterations](std::int64_t whole) { return iterations > 0 ? whole / iterations : 0; };
    Log::Info(Format("\tTime Elapsed:\t\t{0:N0}ms", passed));
    Log::Info(Format("\tTime Elapsed (one time):{0:N0}ms", each(passed)));
    Log::Info(Format("\tCPU time:\t\t{0:N0}ns", computed));
    Log::Info(Format("\tCPU time (one time):\t{0:N0}ns", each(computed)));
}

void CodeTimer::Time(std::string_view name, int iterations, IAction* action) {
    Time(name, iterations, action ? ActionDelegate([action] { action->Action(); }) : nullptr);
}

int CodeTimer::StartTime(std::string_view) {
    static int s_Latest = 0;
    Watches().push_back({++s_Latest, std::chrono::steady_clock::now()});
    return s_Latest;
}

void CodeTimer::StopTime(int handle, std::string_view) {
    std::vector<Watch>& watches = Watches();
    if (const auto watch = std::ranges::find(watches, handle, &Watch::Handle); watch != watches.end())
        watches.erase(watch);
}
