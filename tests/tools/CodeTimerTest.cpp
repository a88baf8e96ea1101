/*
 * Checks the lines that CodeTimer logs about a timed action, and its list of running watches.
 * Logged collects the lines and Take empties it, so each check sees only what came after the one
 * before.
 */
#include "client/tools/CodeTimer.h"

#include "tests/Logged.h"

#include <gmock/gmock.h>

#include <stdexcept>
#include <thread>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::MatchesRegex;

TEST(CodeTimer, LogsHowLongItTook) {
    Logged logged;
    int calls = 0;
    CodeTimer::Time("monsters", 3, [&] {
        ++calls;
        std::this_thread::sleep_for(std::chrono::milliseconds(350));
    });
    EXPECT_EQ(calls, 3);
    const std::vector<std::string> lines = logged.Take();
    ASSERT_EQ(lines.size(), 5u);
    EXPECT_EQ(lines[0], "info: monsters");
    // Three sleeps of 350 ms take at least 1,050 ms, so the number must have a comma.
    EXPECT_THAT(lines[1], MatchesRegex("info: \tTime Elapsed:\t\t[1-9][0-9]*,[0-9][0-9][0-9]ms"));
    EXPECT_THAT(lines[2], MatchesRegex("info: \tTime Elapsed .one time.:[0-9,]+ms"));
    EXPECT_THAT(lines[3], MatchesRegex("info: \tCPU time:\t\t[0-9,]+ns")) << "it slept";
    EXPECT_THAT(lines[4], MatchesRegex("info: \tCPU time .one time.:\t[0-9,]+ns"));

    CodeTimer::Time("", 3, [&] { ++calls; });
    CodeTimer::Time("nothing", 3, CodeTimer::ActionDelegate());
    EXPECT_THAT(logged.Take(), IsEmpty());
    EXPECT_EQ(calls, 3);
    struct Count final : CodeTimer::IAction {
        int Calls = 0;
        void Action() override {
            if (++Calls == 2)
                throw std::runtime_error("enough");
        }
    } count;
    // The second of three calls throws, and the exception passes through Time to the caller. The
    // name is logged before the first call; the times are not logged at all.
    EXPECT_THROW(CodeTimer::Time("counted", 3, &count), std::runtime_error);
    EXPECT_THAT(logged.Take(), ElementsAre("info: counted"));
    CodeTimer::Time("never", 0, &count);
    // With no calls, the time for one is 0 and not the result of a division by zero.
    EXPECT_EQ(logged.Take()[2], "info: \tTime Elapsed (one time):0ms");
}

TEST(CodeTimer, KeepsWatchesUntilTheyAreStopped) {
    const int first = CodeTimer::StartTime("a"), second = CodeTimer::StartTime("a");
    EXPECT_NE(first, second);
    CodeTimer::StopTime(first, "b");
    // Stopping the same handle twice must leave the other watch alone, although both were started
    // with the same name. The handle decides, not the name.
    CodeTimer::StopTime(first, "b");
    ASSERT_EQ(CodeTimer::RunningWatches().size(), 1u);
    EXPECT_EQ(CodeTimer::RunningWatches()[0].Handle, second);
}
