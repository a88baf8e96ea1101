/*
 * Checks on the real clock that a watch warns once about a frame that lasts too long, and stays
 * silent if the process itself was stopped.
 */
#include "engine/app/FrameWatch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>

#include <unistd.h>

using namespace std::chrono_literals;

TEST(FrameWatch, TellsOnceOfAFrameThatDoesNotEnd) {
    testing::internal::CaptureStdout();
    {
        FrameWatch watch(500ms);
        // Together these frames last longer than the limit, but none does alone: each Begin starts
        // the count anew.
        for (int frame = 0; frame < 50; ++frame) {
            watch.Begin();
            std::this_thread::sleep_for(10ms);
        }
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
        testing::internal::CaptureStdout();
        std::this_thread::sleep_for(1500ms);
    }
    EXPECT_EQ(
        testing::internal::GetCapturedStdout(), "0\twarning\tThis frame hasn't ended for a long time. Is a script in an endless loop?\n");
}

TEST(FrameWatch, IsSilentWhenTheWholeProgramWasFrozen) {
    testing::internal::CaptureStdout();
    {
        FrameWatch watch(1s);
        for (int frame = 0; frame < 18; ++frame) {
            watch.Begin();
            std::this_thread::sleep_for(50ms);
        }
        std::this_thread::sleep_for(200ms);
        // A stopped process can't wake itself, so a child does it. By then the last frame is about
        // 50 + 200 + 1200 = 1450 ms old, beyond the limit of 1 s.
        if (fork() == 0) {
            std::this_thread::sleep_for(1200ms);
            kill(getppid(), SIGCONT);
            std::_Exit(0);
        }
        raise(SIGSTOP);
        std::this_thread::sleep_for(100ms);
    }
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
}
