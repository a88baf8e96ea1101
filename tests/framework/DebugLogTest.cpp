/*
 * Tests that the log file survives a full disk, losing only the lines written meanwhile, and that
 * a long run moves old lines to a second file.
 */
#include "client/framework/DebugLog.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"

#include <gtest/gtest.h>

#include <signal.h>
#include <sys/resource.h>

TEST(FileLogDebug, GoesOnAfterTheDiskWasFull) {
    const std::string file = Folders::Persistent() + "/log.txt";
    FileLogDebug::SetIsEditorState(false, true);
    Log::Info("before");
    // By default this signal ends the process; ignored, it lets the write fail with an error.
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Allows the file no byte more. Only the soft limit sinks, so it can be raised again.
    const rlimit full{static_cast<rlim_t>(Files::Size(file)), limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Log::Info("lost");
    setrlimit(RLIMIT_FSIZE, &limit);
    Log::Info("after");
    EXPECT_EQ(Files::ReadText(file), "0\tinfo\tbefore\n0\tinfo\tafter\n");
}

TEST(FileLogDebug, KeepsTheLatestLinesOfAnEndlessRun) {
    FileLogDebug::SetIsEditorState(false, true);
    const std::string line(1000, 'x');
    // About 4.3 MB, enough to pass 4 MB once.
    for (int i = 0; i < 4'300; ++i)
        Log::Info(line);
    Log::Info("last");
    const std::string folder = Folders::Persistent(), log = Files::ReadText(folder + "/log.txt"),
                      older = Files::ReadText(folder + "/log_older.txt");
    EXPECT_TRUE(log.ends_with("\tlast\n"));
    EXPECT_LT(log.size(), 1'000'000);
    EXPECT_GT(older.size(), 4'000'000);
}
