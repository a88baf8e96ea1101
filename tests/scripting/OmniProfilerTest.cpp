/*
 * Checks the profiler component, which gives scripts the frame rate and memory use, and the script
 * profiler, which scripts start and stop themselves.
 */
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <atomic>
#include <thread>

class ProfilerTest : public ScriptFixture {};

TEST_F(ProfilerTest, TellsScriptsHowManyFramesTheyGet) {
    FrameLoop loop(0.25);
    loop.Run();
    Run("profiler = SceneObject.New('Profiler'):AddComponent(OmniProfiler) "
        "calls = 0 profiler.RefreshAction = function() calls = calls + 1 end");
    const auto afterFrames = [&](int frames) {
        loop.Run(frames);
        return Run("return string.format('%d %.2f', calls, profiler.FPS)");
    };
    EXPECT_EQ(afterFrames(3), "0 0.00");
    EXPECT_EQ(afterFrames(1), "1 4.00");
    Run("profiler.RefreshInterval = 0.6");
    // Frames last 0.25 s. Three make 0.75, a refresh, with 0.15 left over; two more make 0.65, a
    // refresh at 2 / 0.65 = 3.08.
    EXPECT_EQ(afterFrames(5), "3 3.08");  // time beyond RefreshInterval counts for the next refresh
    Run("profiler.RefreshInterval = 0");
    // An interval of 0 refreshes with each frame, so two frames make two calls.
    EXPECT_EQ(afterFrames(2), "5 4.00");
    Run("profiler.RefreshAction = nil");
    EXPECT_EQ(afterFrames(2), "5 4.00");
    EXPECT_EQ(Run("return OmniProfiler.TotalUsedMemory > 1 and OmniProfiler.TotalAllocMemory > 1 and "
                  "OmniProfiler.ManagedUsedMemory <= OmniProfiler.ManagedAllocMemory"),
              "True");
}

TEST_F(ProfilerTest, TheOneOfScriptsStopsWhileOtherThreadsWork) {
    std::atomic<bool> ends = false;
    std::vector<std::jthread> others;
    for (int i = 0; i < 4; ++i)
        others.emplace_back([&] {
            while (!ends) {
            }
        });
    EXPECT_EQ(
        Run("for i = 1, 300 do ScriptProfiler.Start() local t = os.clock() + 0.005 while os.clock() < t do end ScriptProfiler.Stop() end"
            " return 'done'"),
        "done");
    // The threads spin until this is set, and the destructor of jthread joins them, so leaving the
    // test without it would hang.
    ends = true;
}
