/*
 * Checks that two jobs overlap, even if a worker was already waiting when they were started.
 */
#include "engine/pack/PackJobs.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

TEST(PackJobs, SeveralRunAtOnceAlsoAfterAnIdleMoment) {
    const auto ignore = [](PackJob&) {};
    PackJobs::Start(ignore, ignore);
    PackJobs::Finish(true);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // now the worker of that job waits for another one

    std::atomic<int> begun = 0, sawAnother = 0;
    const auto work = [&](PackJob&) {
        ++begun;
        // Run one after the other, the first job gives up after 1000 tries and sawAnother ends at
        // 1, not 2.
        for (int tries = 0; tries < 1000 && begun < 2; ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        sawAnother += begun > 1;
    };
    PackJobs::Start(work, ignore);
    PackJobs::Start(work, ignore);
    PackJobs::Finish(true);
    EXPECT_EQ(sawAnother, 2);
}
