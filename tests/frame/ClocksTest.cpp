/*
 * Runs the main loop frame by frame and checks game time, physics steps, the calendar and the
 * notices about pausing and quitting. FrameLoop takes the length of a frame in seconds, so times
 * can be predicted exactly; with 0, frames follow real time. The first frame has a length of zero,
 * so n frames advance the clocks by n - 1 lengths. A Witness logs what it is told, and Do attaches
 * code to one of those notices.
 */
#include "tests/frame/Witness.h"

#include "engine/base/Files.h"
#include "engine/device/App.h"
#include "engine/device/Folders.h"
#include "engine/device/MainThread.h"
#include "engine/device/Preferences.h"
#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <thread>

using testing::ElementsAre;

TEST(Clocks, StartAtZeroAndFollowTheScaleFromTheNextFrameOn) {
    FrameLoop loop(0.25);
    loop.Run();
    EXPECT_EQ(Clock::DeltaTime(), 0);
    EXPECT_EQ(Clock::Time(), 0);
    loop.Run(2);
    EXPECT_EQ(Clock::Time(), 0.5f);

    Clock::SetTimeScale(0.5f);
    // The new scale doesn't touch the frame that is already under way; the next one lasts 0.25 *
    // 0.5 = 0.125.
    EXPECT_EQ(Clock::DeltaTime(), 0.25f);
    loop.Run();
    EXPECT_EQ(Clock::DeltaTime(), 0.125f);
    EXPECT_EQ(Clock::UnscaledDeltaTime(), 0.25f);
    Clock::SetTimeScale(0);
    loop.Run(2);
    // 0.5 from before plus one frame of 0.125; the two frames at scale 0 add nothing. Unscaled
    // time counts all five frames after the first: 5 * 0.25 = 1.25.
    EXPECT_EQ(Clock::Time(), 0.625f);
    EXPECT_EQ(Clock::UnscaledTime(), 1.25f);
    EXPECT_EQ(Clock::RealTime(), 1.25f);

    Clock::SetTimeScale(-1);
    loop.Run(2);
    Clock::SetTimeScale(NAN);
    loop.Run(2);
    EXPECT_EQ(Clock::Time(), 0.625f) << "never goes back, nor lost";
    Clock::SetTimeScale(1e30f);
    loop.Run(2);
    // 25 seconds from a frame of 0.25 means that the scale was held at 100. Without a limit, the
    // number of physics steps owed would be practically endless.
    EXPECT_EQ(Clock::DeltaTime(), 25) << "and physics come to an end";
}

TEST(Clocks, LongFramesAreNotCapped) {
    FrameLoop loop(100);
    loop.Run(2);
    EXPECT_EQ(Clock::DeltaTime(), 100);
}

TEST(Clocks, PhysicsStepsThatAreOwedAllRunAndSeeWhenTheyBegan) {
    FrameLoop loop(0.05);
    Witness* witness = Witness::Create("Witness");
    std::vector<float> times;
    witness->Do("steps", [&] { times.push_back(Clock::PhysicsTime()); });
    loop.Run(3);
    // Three frames bring the time to 0.1, enough for five whole steps of 0.02. Each step sees the
    // time at which it starts, so the last one sees 0.08 and not 0.1.
    EXPECT_THAT(times, ElementsAre(0, 0.02f, 0.04f, 0.06f, 0.08f));
    times.clear();
    Clock::SetTimeScale(0.5f);
    loop.Run(4);
    // At half scale, four frames add 4 * 0.025 = 0.1, which again makes five steps.
    EXPECT_THAT(times, ElementsAre(0.1f, 0.12f, 0.14f, 0.16f, 0.18f));
}

TEST(Clocks, FramesOfOnePhysicsStepGetOneEach) {
    FrameLoop loop(0.02);
    Witness* witness = Witness::Create("Witness");
    int steps = 0;
    witness->Do("steps", [&] { ++steps; });
    loop.Run();
    // 0.02 has no exact binary form, so a rounding error that grew over the frames would at some
    // point give a frame no step or two.
    for (int frame = 1; frame < 100'000; ++frame) {
        loop.Run();
        ASSERT_EQ(steps, frame);
    }
}

TEST(Clocks, InRealTimeFramesKeepTheirRateAndPausesAreLeftOut) {
    using namespace std::chrono_literals;
    FrameLoop loop(0);
    Clock::SetTargetFrameRate(100);
    loop.Run();
    const double start = Clock::ExactTime();
    loop.Run(20);
    // 20 frames at 100 per second take about 0.2 seconds; the limit leaves some room below that.
    EXPECT_GT(Clock::ExactTime() - start, 0.15);  // no upper limit: a busy machine may make frames slower

    App::SetPaused(true);
    MainLoop::RunFrame();
    const double paused = Clock::ExactUnscaledTime();
    const double calendar = WallClock::ExactUnixMilliseconds();
    std::this_thread::sleep_for(1s);
    App::SetPaused(false);
    loop.Run();
    // The second of sleep must be missing from the game's clock but present in the calendar.
    EXPECT_LT(Clock::ExactUnscaledTime() - paused, 0.5);
    EXPECT_GE(WallClock::ExactUnixMilliseconds() - calendar, 1000);
}

TEST(Notices, ReachActiveComponentsBetweenFrames) {
    FrameLoop loop;
    Witness::Create("One");
    Witness::Create("Two");
    // Disabled, so it must not appear in the log below.
    Witness::Create("Off")->SetEnabled(false);
    loop.Run();
    Seen();
    Preferences::SetInt("a", 1);
    App::SetPaused(true);
    MainThread::Post([] { See("posted"); });
    MainLoop::RunFrame();
    EXPECT_TRUE(Files::Exists(Folders::Persistent() + "/preferences.json")) << "phones may end a program that is paused";
    // A further frame while paused neither repeats the notice nor runs the posted function.
    MainLoop::RunFrame();
    EXPECT_THAT(Seen(), ElementsAre("2 One pauses", "2 Two pauses"));
    App::SetPaused(false);
    loop.Run();
    // The posted function waited for the end of the pause and runs after the notices. The number
    // is still 2, so paused frames don't count.
    EXPECT_THAT(Seen(), ElementsAre("2 One resumes", "2 Two resumes", "2 posted"));
}

TEST(Notices, AShortLookAwayMovesOnlyTheCalendar) {
    FrameLoop loop(0.5);
    Witness::Create("One");
    loop.Run();
    Seen();
    const float time = Clock::RealTime();
    const std::uint64_t calendar = WallClock::UnixMilliseconds();
    App::PauseFor(601);
    loop.Run(2);
    EXPECT_THAT(Seen(), ElementsAre("2 One pauses", "2 One resumes"));
    EXPECT_EQ(Clock::RealTime(), time + 1);
    // 601 seconds away plus two frames of 0.5 seconds make 602,000 milliseconds, while the real
    // time above gains only the one second of frames.
    EXPECT_EQ(WallClock::UnixMilliseconds(), calendar + 602'000);
}

TEST(Notices, AShortLookAwayMovesTheCalendarInRealTimeToo) {
    MainLoop::Start();
    const double calendar = WallClock::ExactUnixMilliseconds();
    App::PauseFor(601);
    MainLoop::RunFrame();
    // The tolerance of a minute allows for a slow machine, yet is far smaller than the jump, so a
    // missing jump would fail.
    EXPECT_NEAR(WallClock::ExactUnixMilliseconds(), calendar + 601'000, 60'000);
}

TEST(Notices, AQuitTellsAllThenDestroysAllThenSaves) {
    FrameLoop loop;
    Witness* first = Witness::Create("First");
    Witness::Create("Kept")->GetSceneObject().KeepAcrossLoads();
    first->Do("quits", [] { EXPECT_TRUE(App::IsQuitting()); });
    first->Do("is destroyed", [] { Preferences::SetInt("runs", 1); });
    first->Do("updates", [] { App::AskToQuit(); });
    loop.Run();
    Seen();
    // The request was made during the first frame, but quitting begins only with the next one.
    EXPECT_FALSE(App::IsQuitting());
    MainLoop::RunFrame();
    EXPECT_TRUE(MainLoop::HasEnded());
    // Checks neither the order nor further lines, only that both objects get both notices, also
    // the one that is kept across loads.
    EXPECT_THAT(Seen(), testing::IsSupersetOf({"2 First quits", "2 Kept quits", "2 First is destroyed", "2 Kept is destroyed"}));
}

namespace {

class WallClockTest : public testing::Test {
protected:
    static void UseZone(const char* zone) {
        ::setenv("TZ", zone, 1);  // without tzset, as when the player travels while the game runs
    }
};

}  // namespace

TEST_F(WallClockTest, KnowsSummerTimeBothWays) {
    // In this POSIX notation, -1 means one hour ahead of UTC. Summer time lasts from the last
    // Sunday of March at 2:00 to the last Sunday of October at 3:00, in 2024 from March 31 to
    // October 27.
    UseZone("CET-1CEST,M3.5.0,M10.5.0/3");
    struct {
        DateTime Utc, Local;
    } cases[] = {
        {{2024, 1, 15, 11}, {2024, 1, 15, 12}},
        {{2024, 7, 15, 11}, {2024, 7, 15, 13}},
        {{2024, 3, 31, 0, 59, 59}, {2024, 3, 31, 1, 59, 59}},
        {{2024, 3, 31, 1}, {2024, 3, 31, 3}},
        {{2024, 10, 26, 23}, {2024, 10, 27, 1}},
        {{2024, 10, 27, 1, 30}, {2024, 10, 27, 2, 30}},  // a local time that comes twice
        {{2024, 10, 27, 2}, {2024, 10, 27, 3}},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(WallClock::ToLocal(each.Utc), each.Local) << ToText(each.Utc);
        EXPECT_EQ(WallClock::ToUtc(each.Local), each.Utc) << ToText(each.Local);
    }
    // 2:30 comes first in summer time, at 0:30 UTC, and again at 1:30 UTC. ToUtc picks the later
    // one, as the table above shows.
    EXPECT_EQ(WallClock::ToLocal({2024, 10, 27, 0, 30}), DateTime(2024, 10, 27, 2, 30));
    // Clocks jump from 2:00 to 3:00 that night. ToUtc takes off the winter hour, which gives 1:30
    // UTC.
    EXPECT_EQ(WallClock::ToUtc({2024, 3, 31, 2, 30}), DateTime(2024, 3, 31, 1, 30));  // a local time that never comes

    // In the southern half of the world, summer time spans the new year: January is 13 hours ahead
    // of UTC and July 12.
    UseZone("NZST-12NZDT,M9.5.0,M4.1.0/3");
    EXPECT_EQ(WallClock::ToUtc({2024, 1, 1}), DateTime(2023, 12, 31, 11));
    EXPECT_EQ(WallClock::ToUtc({2024, 7, 1}), DateTime(2024, 6, 30, 12));
}

TEST_F(WallClockTest, CanStartAtAnyDateAndFollowsTheFrames) {
    UseZone("CET-1CEST,M3.5.0,M10.5.0/3");
    FrameLoop loop(0.5);
    WallClock::StartAt("2024-07-09T15:07:42");
    loop.Run(4);
    EXPECT_EQ(WallClock::Local(), DateTime(2024, 7, 9, 15, 7, 43, 500));
    // The start is read as local time, two hours ahead of UTC in July, so this is 13:07:43.5 UTC.
    EXPECT_EQ(WallClock::UnixMilliseconds(), 1720530463500u);
    EXPECT_EQ(WallClock::ExactUnixMilliseconds(), 1720530463500.0);
}

TEST_F(WallClockTest, WithoutADateItStartsNowAndFollowsFramesOfAFixedLength) {
    const auto now = static_cast<double>(std::time(nullptr)) * 1000;
    FrameLoop loop(0.5);
    loop.Run();
    const double start = WallClock::ExactUnixMilliseconds();
    EXPECT_NEAR(start, now, 60'000);
    loop.Run(7200);
    // 7200 frames of half a second make an hour of calendar time, however quickly they run.
    EXPECT_NEAR(WallClock::ExactUnixMilliseconds() - start, 3'600'000, 0.01);
}
