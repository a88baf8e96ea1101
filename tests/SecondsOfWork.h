#pragma once

#include "engine/device/Processor.h"

// CPU time of this thread alone, so that other work on the machine doesn't count.
template <class F> double SecondsOfWork(F work) {
    const auto before = Processor::ThreadCpuTime();
    work();
    return static_cast<double>(Processor::ThreadCpuTime() - before) * 1e-9;
}
