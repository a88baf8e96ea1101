#include "engine/app/FrameWatch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(FrameWatch, TellsOnceOfAFrameThatDoesNotEnd) {
    testing::internal::CaptureStdout();
    {
        FrameWatch watch(500ms);
        for (int frame = 0; frame < 50; ++frame) {
            watch.Begin();
            std::this_thread::sleep_for(10ms);
        }
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
        testing::internal::CaptureStdout();
        std::this_thread::sleep_for(1500ms);
    }
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "0\terror\tThis frame doesn't end. Is a script in an endless loop?\n");
}
