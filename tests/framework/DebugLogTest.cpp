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
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{static_cast<rlim_t>(Files::Size(file)), limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Log::Info("lost");
    setrlimit(RLIMIT_FSIZE, &limit);
    Log::Info("after");
    EXPECT_EQ(Files::ReadText(file), "0\tinfo\tbefore\n0\tinfo\tafter\n");
}
